#pragma once

#include "sys/signals/Signal.h"

#include <QString>

#include <memory>
#include <vector>

class ChatUserVO;

// The bots, and which of them serve a channel. Other chats take a bot like any member.
class BotManager {
public:
    using Bots = std::vector<std::shared_ptr<ChatUserVO>>;

    // Ends in S_BOTS; the first time perhaps twice, with the stored list and with the server's.
    static void getAllBots();
    static inline constinit Signal<std::shared_ptr<Bots>> S_BOTS {
        "BotManager.S_BOTS"}; // by name; null = there is no list

    struct Added {
        bool success = false;
        QString requestId {};
        QString botUID {};
    };
    static void addBotToChannel(const QString& channelUID, const QString& botUID, const QString& requestId);
    static inline constinit Signal<Added> S_BOT_ADDED_TO_CHAT {"BotManager.S_BOT_ADDED_TO_CHAT"};
    // At once; it comes back when the server refuses.
    static void removeBotFromChannel(const QString& channelUID, const QString& botUID);
};
