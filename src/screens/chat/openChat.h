#pragma once

class ChatScreenData;

// Has the engine open the chat that is meant, whatever names it. ChatManager tells what becomes of it, perhaps within
// the call. Leads home when the chat has ended: its record stays with the data.
void openChat(ChatScreenData& data);
