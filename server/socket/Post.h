#pragma once

#include "Bank.h"

// The road of a message: kept, sent to every member, answered by those who live on the server.
class Post {
public:
    static void send(
        Bank& bank, Chat& chat, const User& author, const QString& text, qint64 mid = 0, bool anonymous = false);
    static void change(Bank& bank, const Chat& chat, Message& message, const QString& text);
};
