#pragma once

#include <QString>

// What people write ("079 ...", "+41 (0)79 ...", "8 916 ...") as the bank knows it: digits, the calling code in front.
class PhoneNumbers {
public:
    // The calling code is the one beside what was written; "+" and "00" name their own. Null for what nobody can have.
    static QString valid(const QString& written, const QString& callingCode);

    // Whether somebody can have it or not. An account is known by this one.
    static QString joined(const QString& callingCode, const QString& digits);
};
