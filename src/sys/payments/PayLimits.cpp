/*
 * Finds the range of a tip by a linear search through a small table, with a fallback row for
 * currencies not in it.
 */
#include "sys/payments/PayLimits.h"

#include <algorithm>

namespace {
struct TipLimits {
    const char* currency;
    int max;
    double minPrivate;
    double minPublic;
};

constexpr TipLimits tipLimits[] = {
    {"EUR", 100, 0.1, 3},
    {"GBP", 100, 0.1, 3},
    {"CHF", 100, 0.1, 3},
    {"USD", 100, 0.1, 3},
    {"PLN", 420, 1, 13},
    {"RUB", 6000, 1, 180},
    {"JPY", 11000, 1, 330},
    {"CNH", 700, 1, 21},
};
constexpr TipLimits otherCurrencies {"DEF", 100, 1, 3};

const TipLimits& limitsFor(const QString& currency)
{
    const auto row = std::find_if(std::begin(tipLimits), std::end(tipLimits),
        [&currency](const TipLimits& limits) { return currency == QLatin1String(limits.currency); });
    // The match is exact, case included: "eur" gets the fallback row, so a private minimum of 1
    // instead of 0.1.
    return row == std::end(tipLimits) ? otherCurrencies : *row;
}
}

int PayLimits::getTipsLimitMaxForCurrency(const QString& currency, const QString&) { return limitsFor(currency).max; }

double PayLimits::getTipsLimitMinForCurrency(const QString& currency, const QString& questionKind)
{
    const TipLimits& limits = limitsFor(currency);
    // Whatever is not "private" counts as public: PLN gives 1 for "private" and 13 for an empty
    // kind.
    return questionKind == "private" ? limits.minPrivate : limits.minPublic;
}
