#pragma once

#include <QString>

// Who may have the payment password asked for outside the payments screens: PayPassPrompt opens there only while
// somebody has switched it on. A logout switches all of them off.
class PayAuthManager {
public:
    static void activate(const QString& name);
    static void deactivate(const QString& name);
    static bool isActive();
    static bool hasDependency(const QString& callerName); // he has switched it on
};
