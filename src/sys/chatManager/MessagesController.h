#pragma once

#include "sys/signals/Signal.h"

#include <QJsonArray>
#include <QJsonObject>

// Keeps the user's messages that left and are not confirmed yet, and sends them again until they are.
class MessagesController {
public:
    static void init();

    static void newLocalMessage(const QJsonObject& message); // has left, as it travels
    static void newRemoteMessage(qint64 mid); // is confirmed, refused or taken back
    static bool awaitsReceipt(); // of something that has left; never without a connection
    static inline constinit Signal<qint64> S_SETTLED {"MessagesController.S_SETTLED"}; // the same: its mid
    // Sends messages again, {text, mid} each, with everything that stood before their cipher.
    static void sendTextMessages(const QString& chatUID, const QJsonArray& messages);
};
