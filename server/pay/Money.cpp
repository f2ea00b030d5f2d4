#include "pay/Money.h"

#include <QMap>
#include <cmath>

namespace {
constexpr qint64 smallestCommission = 10;
constexpr qint64 cent = 100;

// For one euro, in hundredths.
const QMap<QString, qint64>& rates()
{
    static const QMap<QString, qint64> table {{"EUR", 100}, {"CHF", 95}, {"USD", 110}, {"GBP", 85}, {"RUB", 10'000}};
    return table;
}

qint64 rateOf(const QString& currency) { return rates().value(currency, 100); }

qint64 roundedUp(qint64 dividend, qint64 divisor) { return (dividend + divisor - 1) / divisor; }
}

const QStringList& Money::currencies()
{
    static const QStringList list {"EUR", "CHF", "USD", "GBP", "RUB"};
    return list;
}

std::optional<qint64> Money::cents(const QString& text)
{
    bool isNumber = false;
    const double value = text.toDouble(&isNumber);
    if (!isNumber || !std::isfinite(value) || std::abs(value) > 1e12)
        return {};
    return std::llround(value * cent);
}

QString Money::text(qint64 cents) { return QString::number(double(cents) / cent, 'f', 2); }

QString Money::rate(const QString& from, const QString& to)
{
    return QString::number(double(rateOf(to)) / double(rateOf(from)), 'f', 2);
}

qint64 Money::convert(qint64 cents, const QString& from, const QString& to)
{
    return (cents * rateOf(to) + rateOf(from) / 2) / rateOf(from);
}

qint64 Money::convertFee(qint64 cents, const QString& from, const QString& to)
{
    return roundedUp(cents * rateOf(to), rateOf(from));
}

qint64 Money::commission(qint64 cents) { return std::max(smallestCommission, roundedUp(cents, cent)); }
