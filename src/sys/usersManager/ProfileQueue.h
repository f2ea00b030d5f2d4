#pragma once

#include <QJsonValue>
#include <QString>

// Asks for the full profiles of users, many at once and each user once a session.
class ProfileQueue {
public:
    static void add(const QString& uid);
    static void take(const QJsonValue& profiles); // of an answer: a list, or an object by uid
};
