#pragma once

#include "platform/Callback.h"

class ChatMessageVO;

// Takes the message away from everybody in its chat once the user has said so, and then tells.
void askToRemove(const ChatMessageVO& message, const Callback<>& onAgreed = {});
