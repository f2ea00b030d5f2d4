#pragma once

#include "platform/Callback.h"

#include <QString>

class ChatVO;

// Whether one of the answers to the user's own question can still be accepted. Who accepts it, or pays for it, asks
// here first.
class OpenAnswers {
public:
    // As far as this phone knows; in the chat of a public question, whether its winner is still to be paid.
    static bool mayAccept(const ChatVO& chat);
    static bool counts(const ChatVO& chat); // neither rejected, nor thrown away or taken back
    // Asks the server, too: who answers may have left. With "no", the user has been told why.
    static void ask(const std::shared_ptr<ChatVO>& chat, const Answer<bool>& reply);
    static void end(const QString& chatUID); // who answered there has left: tells the user
};
