/*
 * Brings two shapes of card reply into one object and answers questions about currency and digits.
 */
#include "sys/payments/vo/PayCards.h"

#include "utils/Convert.h"

std::shared_ptr<PayCards> PayCards::of(const QJsonValue& data)
{
    const auto result = make<PayCards>();
    // For a bare list the lookups by key below find nothing, so there are no orders.
    result->hasExtra = data.isObject();
    result->cards = PayRecord::list(result->hasExtra ? data["cards"] : data);
    result->orders = PayRecord::list(data["card_orders"]);
    result->showActivate = Convert::truthy(data["show_activate"]);
    return result;
}

PayRecords PayCards::in(const QString& currency) const
{
    PayRecords found;
    for (const auto& card : cards)
        if (currency.isEmpty() || currencyOf(*card) == currency)
            found.push_back(card);
    return found;
}

QString PayCards::currencyOf(const PayRecord& card)
{
    // "ccy" counts only when "currency" is absent or empty.
    const QString currency = card.text("currency");
    return currency.isEmpty() ? card.text("ccy") : currency;
}

QString PayCards::lastDigitsOf(const PayRecord& card)
{
    // A text shorter than four characters comes back whole.
    return card.text(card.has("masked") ? "masked" : "number").right(4);
}
