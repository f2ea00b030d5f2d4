#pragma once

#include <memory>

class ChatVO;

// The chat that is on screen and can be found; nullptr = none.
void openChat(const std::shared_ptr<ChatVO>& chat);
