#pragma once

#include <QJsonObject>

// Keeps the user's messages that left and are not confirmed yet, and sends them again until they are.
class MessagesController {
public:
    static void init();

    static void newLocalMessage(const QJsonObject& message); // has left, as it travels
    static void newRemoteMessage(qint64 mid); // is confirmed, refused or taken back
};
