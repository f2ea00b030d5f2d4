#pragma once

#include "Bank.h"

// The people who live on the server, and what they do by themselves.
class Residents {
public:
    // They read a new message, and some answer.
    static void hear(Bank& bank, Chat& chat, const Message& message);

    static void enter(Bank& bank, Chat& chat, User& user);
    static void leave(Bank& bank, Chat& chat, User& user);
    static void type(Bank& bank, const Chat& chat, const User& user);
    static bool isIn(const Chat& chat, const User& user);
};
