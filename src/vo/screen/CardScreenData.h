#pragma once

#include "sys/payments/vo/PayRecord.h"

// A card to tell about, the bank's or the user's own.
class CardScreenData : public ScreenData {
public:
    explicit CardScreenData(const std::shared_ptr<PayRecord>& card = make<PayRecord>())
        : card(card)
    {
    }

    std::shared_ptr<PayRecord> card;

    // Never its number.
    QString describe() const override { return "card " + card->text(card->has("id") ? "id" : "uid"); }
};
