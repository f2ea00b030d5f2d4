#pragma once

#include <QJsonValue>
#include <QSet>
#include <QString>

// Asks for the full profiles of users, many at once, and for each user once a session unless renewed.
class ProfileQueue {
public:
    static void add(const QString& uid);
    static void renew(const QSet<QString>& uids);
    static void take(const QJsonValue& profiles); // of an answer: a list, or an object by uid
};
