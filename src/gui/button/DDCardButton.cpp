#include "gui/button/DDCardButton.h"

#include "langs/Lang.h"
#include "sys/payments/PayNumbers.h"
#include "utils/Convert.h"

namespace {
// The user's own bank card shows all of its number, a prepaid one the last group.
QString shownNumber(const QString& number, bool isWhole)
{
    if (!PayNumbers::isWholeCard(number))
        return number;
    return isWhole ? PayNumbers::card(number) : PayNumbers::shortCard(number);
}

// A new card is ordered by the number 0.
bool isOrder(const QJsonValue& number) { return !Convert::toText(number).isEmpty() && Convert::toNumber(number) == 0; }
}

DropDownField::Content DDCardButton::contentOf(const QJsonObject& card) const
{
    const QJsonValue number = card["number"];
    if (isOrder(number))
        return {.text = Lang::issueNewPrepaidCard};
    const QString masked = Convert::toText(card["masked"]);
    const bool isOwnBankCard = card.contains("ccy");
    const QString shown = masked.isNull() ? Convert::toText(number) : masked;
    return {
        .text = shownNumber(shown, isOwnBankCard),
        .shortText = shownNumber(shown, false),
        .amount = Convert::toText(card["available"]),
        .currency = Convert::toText(card[isOwnBankCard ? "ccy" : "currency"]),
    };
}
