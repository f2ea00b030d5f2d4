#pragma once

#include <memory>

class ChatSettingsData;
class ChatVO;

// The channel that a screen is to show: the one named, else the open one. Null, and home follows, when there is none.
std::shared_ptr<ChatVO> channelOf(const std::shared_ptr<ChatSettingsData>& data);
