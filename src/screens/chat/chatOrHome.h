#pragma once

#include <memory>

class ChatSettingsData;
class ChatVO;

// The chat or channel that a screen is to show: the one named, else the open one. Null, and home follows, when there is
// none.
std::shared_ptr<ChatVO> chatOrHome(const std::shared_ptr<ChatSettingsData>& data);
