#pragma once

#include "platform/Callback.h"
#include "sys/payments/PayRespond.h"

#include <functional>
#include <limits>

class PayWait;

// What the payments server takes for a purchase: asked for anew when the price or the wallet has changed, and told in a
// line of text.
class PurchaseCommission : public Object {
public:
    struct Price {
        double amount = std::numeric_limits<double>::quiet_NaN(); // NaN = not known yet
        QString currency {};
    };
    PurchaseCommission(std::function<Price()> price, const Callback<QString>& onText);

    void ask();
    void askSoon(); // while the user still types
    void askIfDue(); // what was to be asked soon is asked now
    void forget();
    double amount() const { return m_amount; } // in the price's currency

    void dispose();

protected:
    void construct() override;

private:
    void onRespond(const PayRespond& respond);

    const std::function<Price()> m_price;
    const Callback<QString> m_onText;
    std::shared_ptr<PayWait> m_wait {};
    double m_amount = 0;
    QString m_currency {}; // of the price
    bool m_isDue = false;
};
