#pragma once

#include "sys/ws/ChannelUpdate.h"

class ChatVO;

// Follows who rules a channel and who is banned from it.
class ChannelModeration {
public:
    static void onUpdate(const std::shared_ptr<ChatVO>& channel, const ChannelUpdate& update);
};
