#pragma once

#include <QtGlobal>

// Tells the other members of the open chat that the user is writing, at most every five seconds.
class TypingNotice {
public:
    // The user sees the chat that he writes into.
    static bool isPossible();
    void send();

private:
    qint64 m_last = -1;
};
