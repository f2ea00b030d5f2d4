#pragma once

#include <QString>

// How much may be promised for an answer to a question, by its currency and kind.
class PayLimits {
public:
    static int getTipsLimitMaxForCurrency(const QString& currency, const QString& questionKind);
    static double getTipsLimitMinForCurrency(const QString& currency, const QString& questionKind);
};
