/*
 * Lays out a payment card as a number above its state, with the balance to the right, or as a
 * single centred line that offers a new card. layOut() places the texts and settles what gives way
 * when the number is long, and paint() adds the pressed background and the bottom line.
 */
#include "gui/list/renderers/ListPayCard.h"

#include "gui/list/ListItem.h"
#include "langs/Lang.h"
#include "sys/payments/PayNumbers.h"
#include "sys/payments/vo/PayRecord.h"

namespace {
constexpr Rgb statusColour = 0x999999;
constexpr int betweenLines = 4;

bool offersNewCard(const PayRecord& card)
{
    // Zero may come as a number or as a string. A missing number is neither, so it makes no offer.
    const QJsonValue number = card.value("number");
    return number == QJsonValue(0) || number == QJsonValue("0");
}

QString numberOf(const PayRecord& card)
{
    // A masked number is preferred. Whatever is not a whole card number is shown as it is; a whole
    // one is formatted according to whether the record has "ccy".
    const QString number = card.text(card.has("masked") ? "masked" : "number");
    if (!PayNumbers::isWholeCard(number))
        return number;
    return card.value("ccy").isUndefined() ? PayNumbers::shortCard(number) : PayNumbers::card(number);
}

QString statusOf(const PayRecord& card)
{
    QString status = card.text(card.has("status_name") ? "status_name" : "status");
    if (card.has("type"))
        status += ' ' + card.text("type").toLower();
    return status + QStringLiteral("   ");
}
}

int ListPayCard::layOut(ListItem& item)
{
    const int rowHeight = Config::FINGER_SIZE();
    const auto card = item.dataAs<PayRecord>();
    if (!card)
        return rowHeight;
    const bool isOffer = offersNewCard(*card);
    const double left = Config::fingers(0.3);
    const auto number = addText({
        .text = isOffer ? QString(Lang::issueNewPrepaidCard) : numberOf(*card),
        .x = left,
        .colour = isPressed() ? AppTheme::WHITE : AppTheme::BLACK,
    });
    centre(*number, rowHeight / 2.0);
    if (isOffer)
        return rowHeight;

    const auto status
        = addText({.text = statusOf(*card), .x = left, .size = 0.24, .colour = statusColour, .isItalic = true});
    // The two lines are placed as a block. In a row of 100, with heights of 30 and 20, the number
    // starts at (100 - 30 - 20 - 8) / 2 = 21 and the state at 55.
    number->setY(std::round((rowHeight - number->height() - status->height() - 2 * betweenLines) / 2));
    status->setY(int(bottom(*number) + betweenLines));

    const QString available = card->text("available");
    // The fraction keeps its dot: "12.50" gives "12" and ".50", while "12" gives an empty
    // fraction.
    const auto point = available.indexOf('.');
    const AmountTexts balance = addAmount({
        .whole = available.section('.', 0, 0),
        .fraction = point < 0 ? QString() : available.mid(point),
        .currency = card->text(card->value("ccy").isUndefined() ? "currency" : "ccy"),
        .colour = AppTheme::BLACK,
        .isBold = true,
    });
    balance.centreAt(rowHeight / 2.0);
    const double numberEnd = left + number->textWidth();
    // A long number hides the sum but leaves the currency. If it reaches even the currency, that
    // moves down to the bottom of the row.
    const bool hasRoom = numberEnd <= balance.whole->x();
    balance.whole->setVisible(hasRoom && showsBalance());
    balance.fraction->setVisible(hasRoom && showsBalance());
    if (numberEnd > balance.currency->x())
        balance.currency->setY(std::round(rowHeight - balance.currency->height() - 8));
    return rowHeight;
}

void ListPayCard::paint(const ListItem&)
{
    if (isPressed())
        fillRow(AppTheme::RED_MEDIUM);
    addBottomLine();
}
