#pragma once

// Push notifications and links that open the app.
class PushNotificationsNative {
public:
    static void init();
    // True when what opened the app leads somewhere and has been shown.
    static bool handleRemoteNotification();
    static void clearNotifications();
};
