#include "sys/payments/PayNumbers.h"

#include <QStringList>

namespace {
constexpr int cardDigits = 16;
constexpr int lastGroup = 12;
}

QString PayNumbers::card(const QString& number)
{
    return QStringList {number.left(4), number.mid(4, 4), number.mid(8, 4), number.mid(lastGroup)}.join(' ');
}

QString PayNumbers::shortCard(const QString& number) { return QStringLiteral(".... ") + number.mid(lastGroup); }

bool PayNumbers::isWholeCard(const QString& number) { return number.size() >= cardDigits; }

QString PayNumbers::shortIban(const QString& iban) { return iban.left(4) + QStringLiteral("....") + iban.right(4); }
