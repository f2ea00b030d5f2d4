#pragma once

#include <QString>

// Names a message that the user sent: the server's refusals know it by nothing else.
struct MessageData {
    QString chatUID {};
    qint64 mid = 0; // the time of sending, in milliseconds
};
