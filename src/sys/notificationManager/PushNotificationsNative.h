#pragma once

#include <QString>

// Push notifications and links: registers the device, stores the messages that came while the app was away, and
// leads to what the app was opened for.
class PushNotificationsNative {
public:
    static void init();
    // True when what opened the app led to a screen. What can't be reached yet waits for the next call.
    static bool handleRemoteNotification();
    static QString token();
};
