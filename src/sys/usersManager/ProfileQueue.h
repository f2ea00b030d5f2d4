#pragma once

#include <QJsonValue>
#include <QStringList>

// Asks for the full profiles of users, many at once and each user once a session, unless he is to be asked for anew.
class ProfileQueue {
public:
    static void add(const QString& uid);
    static void renew(const QStringList& uids); // who has not changed costs nothing
    static void take(const QJsonValue& profiles); // of an answer: a list, or an object by uid
};
