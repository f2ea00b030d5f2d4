#pragma once

#include "platform/Callback.h"

#include <QString>

#include <memory>

class ChatVO;

// Enciphers texts with their chat's key and PIN and hands them over.
class OutgoingMessages {
public:
    static void init();

    // Nothing leaves before the chat's key and PIN are known. In his own question chats the user may ask without his
    // name, and only the question tells, so that must be known too. Within the call if possible, and not at all if
    // something can't be had.
    static void whenReady(const QString& chatUID, const Answer<>& then);
    static bool isAskerUnknown(const ChatVO& chat); // as yet

    // Null while the chat's key is not known: nothing may leave without it.
    static QString encipher(const ChatVO& chat, const QString& text);
};
