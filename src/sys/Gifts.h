#pragma once

#include "platform/Colour.h"
#include "sys/assets/IconId.h"
#include "sys/signals/Signal.h"

#include <optional>

class GiftData;
class PayTaskVO;

// Gifts and money from user to user, inside chats.
class Gifts {
public:
    static void init();

    // For the partner of the open chat, unless the gift names somebody. The type is a GiftType.
    static void startGift(int giftType, const std::shared_ptr<GiftData>& predefinedGift = nullptr);
    static void startSendMoney(const std::shared_ptr<GiftData>& predefinedGift = nullptr);
    // Once the payment has completed, the chats are told, whoever is still there to see it.
    static void awaitPayment(const std::shared_ptr<PayTaskVO>& payment, const std::shared_ptr<GiftData>& gift);
    static inline constinit Signal<> S_MONEY_SEND_SUCCESS {"Gifts.S_MONEY_SEND_SUCCESS"}; // also after a gift

    static void showTutorial();
    static inline bool tuturialShown = false; // as far as this run knows
    static void showGiftInfo(const std::shared_ptr<GiftData>& gift);

    // Every card of a gift is a gradient from top to bottom; the darker bottom is also the colour of its texts.
    struct Colours {
        Rgb top = 0;
        Rgb bottom = 0;
    };
    static Colours getColors(int giftType);
    static std::optional<IconId> getGiftImage(int giftType);
};
