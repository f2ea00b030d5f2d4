#pragma once

#include "platform/Callback.h"

#include <QDateTime>
#include <QString>

#include <memory>

class ChatVO;

// The list of chats: shown from the device, then kept equal to the server's.
class LatestChats {
public:
    using Chat = std::shared_ptr<ChatVO>;

    static void init();
    static void whenRestored(const Answer<>& then); // what the device holds is there; perhaps within the call
    static void renew(); // asks the server, though it may have answered just now
    static bool isFresh(); // it has told all news since the last connection

    static Chat find(const QString& uid);
    static void add(const Chat& chat);
    static bool remove(const QString& uid);
    static void rename(const QString& uid, const QString& newUID);
    // After a message; `before` is the day of the chat until then.
    static void moveUp(const Chat& chat, const QDateTime& before);
    static void place(const Chat& chat); // its last message is another one, and perhaps not the newest of all
    static void save(); // soon
    static void onChanged(const ChatVO& chat); // its name, picture, members or settings
};
