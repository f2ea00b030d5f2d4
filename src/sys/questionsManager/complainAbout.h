#pragma once

#include <QString>

class ChatVO;
class QuestionVO;

// From the chat of an answer: who has asked complains about the answer, which is then stopped, who answers about the
// question.
void complainAbout(const QuestionVO& question, ChatVO& chat, const QString& reason, bool withTips = false);
