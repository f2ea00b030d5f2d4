#pragma once

#include "platform/Callback.h"

#include <QString>

#include <memory>

class ChatVO;

// The PINs that the user let this device keep.
class ChatPins {
public:
    // Gives the chat its kept PIN, unless it has one already. Answers in any case.
    static void load(const std::shared_ptr<ChatVO>& chat, Answer<> done);
    static bool isLoaded(const ChatVO& chat); // it is known whether the chat has one
    // The server has given the chat another uid.
    static void move(const QString& oldUID, const QString& newUID);
};
