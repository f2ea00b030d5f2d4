#pragma once

#include <QString>

// What a payment password has to be.
class PayPasswordRules {
public:
    static constexpr int shortest = 6;

    static bool isLongEnough(const QString& password) { return password.size() >= shortest; }
    static bool isVaried(const QString& password); // four different characters
    static bool isNoNumber(const QString& password);
};
