#pragma once

#include "platform/Object.h"

#include <QString>

struct PaidBanCost {
    double value = 0;
    QString currency {};
};

// Prices for one day.
class PaidBanConfig : public Object {
public:
    PaidBanCost protect {};
    PaidBanCost remove {}; // of a ban
    PaidBanCost setAsAnon {};
    PaidBanCost setCost {};
};
