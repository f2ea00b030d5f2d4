#include "sys/payments/vo/PayCards.h"

#include "utils/Convert.h"

std::shared_ptr<PayCards> PayCards::of(const QJsonValue& data)
{
    const auto result = make<PayCards>();
    result->hasExtra = data.isObject();
    result->cards = PayRecord::list(result->hasExtra ? data["cards"] : data);
    result->orders = PayRecord::list(data["card_orders"]);
    result->showActivate = Convert::truthy(data["show_activate"]);
    return result;
}
