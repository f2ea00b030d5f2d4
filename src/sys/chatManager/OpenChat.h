#pragma once

#include <QString>

#include <memory>

class ChatVO;

// The chat that the user is in.
class OpenChat {
public:
    using Chat = std::shared_ptr<ChatVO>;

    static void init();

    static const Chat& chat(); // null without any
    static bool is(const QString& uid);
    // The user looks at it now.
    static bool isOnScreen(const ChatVO& chat);
    // And he is in it, with all that is unread before him.
    static bool isBeingRead(const ChatVO& chat);
    static void tellPresence(); // the others see him in it as soon as he reads it

    // The server has given a chat another uid: the others see the user in it, if he is there.
    static void follow(const QString& oldUID, const QString& newUID);
};
