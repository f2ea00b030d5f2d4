#pragma once

#include <QJsonObject>

#include <memory>

class ChatVO;

// Who writes first and is in no book of the user's waits until he is let in: nothing of his chat is shown, nor read.
class Strangers {
public:
    using Chat = std::shared_ptr<ChatVO>;

    static void init();
    static void onNewChat(const Chat& chat, const QJsonObject& message); // it was unknown here until this came
    static bool waits(const Chat& chat);
    static bool mayBeIn(const Chat& chat); // or was, until he became a contact
    static void admit(const Chat& chat); // the user has answered
};
