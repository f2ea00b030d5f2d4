#pragma once

#include <memory>

class GiftData;

// Gifts and money from user to user, inside chats.
class Gifts {
public:
    // For the partner of the open chat, unless the gift names somebody. The type is a GiftType.
    static void startGift(int giftType, const std::shared_ptr<GiftData>& predefinedGift = nullptr);
    static void startSendMoney(const std::shared_ptr<GiftData>& predefinedGift = nullptr);

    static void showTutorial();
    static inline bool tuturialShown = false; // as far as this run knows
};
