#pragma once

#include <QString>

// Sums of money, which doubles do not hold exactly: 3 * 0.1 is 0.3 here, and 4.35 is not cut to 4.34.
class Amounts {
public:
    static double times(double amount, int count);
    static double plus(double first, double second);
    // Cut, not rounded: 4.999 gives "4.99", 12.50 gives "12.5".
    static QString cutToCents(double amount);

    static QString sign(const QString& currency); // "€", else the code
    static QString signBefore(const QString& currency); // of the sum: "€", "USD "
};
