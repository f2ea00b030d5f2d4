#include "gui/button/DDCardButton.h"

#include "langs/Lang.h"
#include "utils/Convert.h"

namespace {
constexpr int digits = 16;

// The user's own bank card shows all of its number, a prepaid one the last group.
QString shownNumber(const QString& number, bool isWhole)
{
    if (number.size() < digits)
        return number;
    QStringList groups;
    for (int i = 0; i < digits; i += 4)
        groups += number.mid(i, 4);
    return isWhole ? groups.join(QLatin1Char(' ')) : QStringLiteral(".... ") + groups.last();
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
