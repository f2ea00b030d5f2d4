/*
 * Cuts card and account numbers into spaced or shortened forms by position alone, without looking
 * at the characters.
 */
#include "sys/payments/PayNumbers.h"

#include <QStringList>

namespace {
constexpr int groupSize = 4;
constexpr int cardDigits = 16; // what a longer number has behind them is not shown

// Counted from the front, so a longer number still gives characters 13 to 16; one of 12 or fewer
// gives nothing.
QString lastGroup(const QString& number) { return number.mid(12, 4); }
}

QString PayNumbers::grouped(const QString& number, int groups)
{
    QStringList parts;
    // With 10 characters and 4 groups the parts are 4, 4 and 2 long, and the fourth round never
    // starts.
    for (int i = 0; i < groups && i * groupSize < number.size(); ++i)
        parts.append(number.mid(i * groupSize, i + 1 < groups ? groupSize : -1));
    return parts.join(' ');
}

QString PayNumbers::card(const QString& number) { return grouped(number.left(cardDigits)); }

QString PayNumbers::shortCard(const QString& number) { return QStringLiteral(".... ") + lastGroup(number); }

bool PayNumbers::isWholeCard(const QString& number) { return number.size() >= cardDigits; }

QString PayNumbers::shortIban(const QString& iban) { return iban.left(4) + QStringLiteral("....") + iban.right(4); }
