#pragma once

#include <QString>

// How the numbers of cards and accounts are shown.
class PayNumbers {
public:
    static QString card(const QString& number); // "5299 0000 0000 1234"
    static QString shortCard(const QString& number); // ".... 1234"
    static bool isWholeCard(const QString& number); // any other is shown as it stands
    static QString shortIban(const QString& iban); // "CH93....2957"
};
