#pragma once

#include "platform/Callback.h"

#include <QString>

#include <memory>

class ChatVO;

// The channels as the server lists them, kept on the device, and what others tell of new and closed ones.
class ChannelList {
public:
    static void init();
    static bool remove(const QString& uid); // false when it is not listed
    static void restore(const Answer<>& then); // what the device holds of it is known then
    static bool isFresh(); // the server has told all news since the last connection
};
