#include "sys/payments/vo/SystemOptionsVO.h"

#include "sys/payments/vo/readFields.h"

void SystemOptionsVO::update(const QJsonObject& options)
{
    readField(options, "currency-list", currencyList);
    readField(options, "gtc-text", terms);
    readField(options, "ppcards-currency", ppcardsCurrencies);
    readField(options, "max_pwp_limit_amount", max_pwp_limit_amount);
    readField(options, "max_pwp_limit_daily", max_pwp_limit_daily);
    readField(options, "ppcards-actions-disabled", pp_cards_actions_disabled);
    readField(options, "disable_plastic_ppcard_order", disable_plastic_ppcard_order);
}
