#pragma once

#include "platform/Object.h"

#include <QJsonObject>
#include <QStringList>

#include <limits>

// What a payments server offers to everybody.
class SystemOptionsVO : public Object {
public:
    QStringList currencyList {}; // of wallets and payments
    QString terms {}; // for who orders a card
    QStringList ppcardsCurrencies {}; // of prepaid cards
    double max_pwp_limit_amount = std::numeric_limits<double>::quiet_NaN(); // of one-click payments
    double max_pwp_limit_daily = std::numeric_limits<double>::quiet_NaN();
    bool pp_cards_actions_disabled = false;
    bool disable_plastic_ppcard_order = false;

    // Copies the keys that are there.
    void update(const QJsonObject& options);
};
