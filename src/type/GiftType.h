#pragma once

// The numbers travel in messages.
class GiftType {
public:
    static constexpr int GIFT_1 = 0;
    static constexpr int GIFT_5 = 1;
    static constexpr int GIFT_10 = 2;
    static constexpr int GIFT_25 = 3;
    static constexpr int GIFT_50 = 4;
    static constexpr int GIFT_X = 5; // any amount
    static constexpr int MONEY_TRANSFER = 6;
    static constexpr int FIXED_TIPS = 7; // promised for an answer
};
