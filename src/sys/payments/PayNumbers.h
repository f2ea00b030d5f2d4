#pragma once

#include <QString>

// How the numbers of cards and accounts are shown.
class PayNumbers {
public:
    // In fours; the last group takes the rest: "CH93 0076 2011 623852957".
    static QString grouped(const QString& number, int groups = 4);
    static QString card(const QString& number); // "5299 0000 0000 1234"
    static QString shortCard(const QString& number); // ".... 1234"
    static bool isWholeCard(const QString& number); // any other is shown as it stands
    static QString shortIban(const QString& iban); // "CH93....2957"
};
