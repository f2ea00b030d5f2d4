#pragma once

#include <QString>

#include <memory>

class ChatVO;

// Enciphers texts with their chat's key and PIN and hands them over.
class OutgoingMessages {
public:
    static void init();
    static void clear(); // with the session

    // Null while the chat's key is not known: nothing may leave without it.
    static QString encipher(const ChatVO& chat, const QString& text);
};
