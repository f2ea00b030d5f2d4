#pragma once

#include "screens/payments/PaymentsBaseScreen.h"

// A page of the payments settings with nothing on it yet.
class PaymentsBaseScreenTemplete : public PaymentsBaseScreen {
protected:
    QString title() const override { return ""; }
};
