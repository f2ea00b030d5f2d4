#pragma once

#include "platform/MediaAccess.h"

// Whether the played phone's user lets the app see and hear him. On a desktop nobody asks.
class PhoneMedia {
public:
    // A new phone, whose user has not been asked yet.
    static void take(const QString& platform);
    // In the phone's settings.
    static void allowMicrophone(bool isAllowed);
};
