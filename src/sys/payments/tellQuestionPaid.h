#pragma once

class ChatVO;

// The question that the chat belongs to, if it does, has its tips paid: here at once, and at the server.
void tellQuestionPaid(const ChatVO& chat);
