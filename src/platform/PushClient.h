#pragma once

#include "platform/Listeners.h"

#include <QJsonObject>
#include <QString>

// The phone's push service: gives this device its token, and says which notification the user opened the app by.
class PushClient {
public:
    static bool isSupported();
    // Asks for the token.
    static void start(const QString& senderId);

    static Listeners<QString>& onToken();
    static Listeners<int, QString>& onRegistrationFailed(); // error id, message
    static Listeners<QJsonObject>& onResumed(); // the notification's own data

    // For the phone, or who plays it; null = there is no push.
    static void provide(void (*start)(const QString& senderId));
};
