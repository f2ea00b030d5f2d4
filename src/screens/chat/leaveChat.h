#pragma once

#include <memory>

class ScreenData;

// Shows what lies behind the chat screen that was opened with this data.
void leaveChat(std::shared_ptr<ScreenData> from, int direction = 1);
