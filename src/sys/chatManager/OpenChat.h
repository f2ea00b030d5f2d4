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
    // And he is in it: it has been opened, and does not wait for his approval.
    static bool isBeingRead(const ChatVO& chat);

    // The server has given a chat another uid: the others see the user in it, if he is there.
    static void follow(const QString& oldUID, const QString& newUID);
};
