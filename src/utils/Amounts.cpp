/*
 * Calculates with money in doubles and rounds to six decimals after each step, which removes the
 * binary noise before it can add up or tip a cut to cents.
 */
#include "utils/Amounts.h"

#include "utils/Convert.h"

#include <cmath>

namespace {
constexpr double exactTo = 1e6;
constexpr int centDigits = 2;

double clean(double amount) { return std::round(amount * exactTo) / exactTo; }
}

double Amounts::times(double amount, int count) { return clean(amount * count); }

double Amounts::plus(double first, double second) { return clean(first + second); }

QString Amounts::cutToCents(double amount)
{
    // The cut is made in the decimal text, where no binary error can take off a cent. Reading the
    // piece back drops zeros at the end: 12.504 becomes "12.50" and then "12.5".
    const QString text = Convert::numberText(clean(amount));
    const auto point = text.indexOf(QLatin1Char('.'));
    return point < 0 ? text : Convert::numberText(text.left(point + 1 + centDigits).toDouble());
}

QString Amounts::sign(const QString& currency)
{
    return currency.isEmpty() || currency == QLatin1String("EUR") ? QStringLiteral("€") : currency;
}

QString Amounts::signBefore(const QString& currency)
{
    const QString text = sign(currency);
    // A code comes back from sign() unchanged and gets a blank; "EUR" or an empty currency has
    // become "€" and gets none.
    return text == currency ? text + ' ' : text;
}
