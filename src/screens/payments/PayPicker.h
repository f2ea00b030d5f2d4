#pragma once

#include "data/SelectorItemData.h"
#include "platform/Callback.h"
#include "sys/payments/vo/PayRecord.h"

#include <QStringList>

#include <optional>

// The choices that the payments offer in a dialog. The answer is what was chosen; closing the dialog gives none.
//
//     PayPicker::wallet(answerTo<&TransferScreen::onWallet>(this));
class PayPicker {
public:
    using OnRecord = Answer<std::shared_ptr<PayRecord>>;

    // Of the account. Nothing opens before it is there.
    static void wallet(OnRecord chosen);
    // Without a list, those that the server offers.
    static void currency(Answer<QString> chosen, const std::optional<QStringList>& currencies = {});
    static void card(const PayRecords& cards, OnRecord chosen);
    // One of the user's own. The dialog also offers to add one, as a record of the type ADD_NEW_CARD.
    static void ownCard(const PayRecords& cards, OnRecord chosen);
    static constexpr const char* ADD_NEW_CARD = "ADD_NEW_CARD";

    using Filters = std::vector<std::shared_ptr<SelectorItemData>>;
    static void filter(const QString& title, const Filters& filters, Answer<std::shared_ptr<SelectorItemData>> chosen);
    // This month and the eleven before it; `data` holds their "first_day" and "last_day".
    static Filters months();
};
