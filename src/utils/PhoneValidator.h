#pragma once

#include <QString>

class PhoneValidator {
public:
    // Whether a typed text may be a phone number with its country code; only its digits and "+" count.
    static bool isValidPhoneNumber(const QString& text);
};
