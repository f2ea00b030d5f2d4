#include "sys/payments/PayNumbers.h"

#include <QStringList>

namespace {
constexpr int cardDigits = 16; // what a longer number has behind them is not shown

QString lastGroup(const QString& number) { return number.mid(12, 4); }
}

QString PayNumbers::card(const QString& number)
{
    return QStringList {number.left(4), number.mid(4, 4), number.mid(8, 4), lastGroup(number)}.join(' ');
}

QString PayNumbers::shortCard(const QString& number) { return QStringLiteral(".... ") + lastGroup(number); }

bool PayNumbers::isWholeCard(const QString& number) { return number.size() >= cardDigits; }

QString PayNumbers::shortIban(const QString& iban) { return iban.left(4) + QStringLiteral("....") + iban.right(4); }
