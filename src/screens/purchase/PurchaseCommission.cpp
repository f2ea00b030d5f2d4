/*
 * Asks what commission a payment will cost and gives the owner a text to show. askSoon() puts the
 * question off while the price is still changing, ask() sends it, and onRespond() takes the answer
 * to the call that m_wait knows. m_currency is kept from question to answer, so that the right
 * amount can be picked.
 */
#include "screens/purchase/PurchaseCommission.h"

#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayWait.h"
#include "utils/Convert.h"

#include <QJsonArray>
#include <cmath>

namespace {
constexpr double typingPause = 1; // seconds without a change

QString unknownYet() { return Lang::commisionWillBe + QStringLiteral("..."); }

// The server gives it as pairs of an amount and its currency.
double amountIn(const QString& currency, const QJsonValue& commission)
{
    // Takes the first pair that has an amount and either no currency or the wanted one: of 5 EUR
    // and 6 USD, USD gives 6. With none it is 0.
    for (const QJsonValue& pair : commission.toArray())
        if (Convert::isPresent(pair[0]) && (!Convert::isPresent(pair[1]) || pair[1] == currency))
            return Convert::toNumber(pair[0]);
    return 0;
}
}

PurchaseCommission::PurchaseCommission(std::function<Price()> price, const Callback<QString>& onText)
    : m_price(std::move(price))
    , m_onText(onText)
{
}

void PurchaseCommission::construct()
{
    m_wait = make<PayWait>(nullptr, "gift");
    PayManager::S_SEND_MONEY_COMMISSION_RESPOND.add(bind<&PurchaseCommission::onRespond>(this));
}

void PurchaseCommission::forget()
{
    m_amount = 0;
    Delayed::cancel(bind<&PurchaseCommission::ask>(this));
}

void PurchaseCommission::askSoon()
{
    // Takes back the question still waiting, so that the pause starts anew with each change.
    forget();
    m_isDue = true;
    m_onText(unknownYet());
    Delayed::seconds(typingPause, bind<&PurchaseCommission::ask>(this));
}

void PurchaseCommission::askIfDue()
{
    if (m_isDue)
        ask();
}

void PurchaseCommission::ask()
{
    m_isDue = false;
    // askIfDue() can come before the pause is over, and the delayed call must not ask a second
    // time.
    Delayed::cancel(bind<&PurchaseCommission::ask>(this));
    const Price asked = m_price();
    // Not a number means there is no price to ask about; the text stays as it is.
    if (std::isnan(asked.amount))
        return;
    m_amount = 0;
    m_currency = asked.currency;
    m_onText(unknownYet());
    m_wait->start([&](const QString& callID) {
        return PayManager::callGetSendMoneyCommission(asked.amount, asked.currency, callID);
    });
}

void PurchaseCommission::onRespond(const PayRespond& respond)
{
    if (respond.isRefusal() || !m_wait->isFor(respond.callID()))
        return;
    if (respond.error) {
        m_onText(Lang::textError + ' ' + respond.errorMsg);
        return;
    }
    if (!Convert::isPresent(respond.data))
        return;
    // The second pair, if there is one, is in the account's main currency.
    const QJsonValue second = respond.data[1];
    const QJsonValue pair = Convert::isPresent(second) ? second : respond.data[0];
    // Kept in the currency that was asked for, though the text may show another: with 6 USD and
    // then 5 EUR for a price in USD, m_amount is 6 and the text says 5 EUR.
    m_amount = amountIn(m_currency, respond.data);
    m_onText(Lang::commisionWillBe + ' ' + Convert::toText(pair[0]) + ' ' + Convert::toText(pair[1]));
}

void PurchaseCommission::dispose()
{
    PayManager::S_SEND_MONEY_COMMISSION_RESPOND.remove(bind<&PurchaseCommission::onRespond>(this));
    Delayed::cancel(bind<&PurchaseCommission::ask>(this));
    m_wait->forget();
}
