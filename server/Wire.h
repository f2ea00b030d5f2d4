#pragma once

#include "world/World.h"

#include <QJsonObject>

class PaidBans;

// Users, chats and messages in the form in which apps get them.
class Wire {
public:
    Wire(const World& world, const PaidBans& bans);

    QString address {}; // of this server, for links to its files

    QJsonObject person(const User& user) const;
    QJsonObject visitor(const Chat& chat, const User& user) const; // somebody who has it open
    QJsonArray people(const QStringList& uids) const;
    QJsonObject session(const User& user, const QString& key) const; // the answer to a login
    QJsonObject chat(const Chat& chat, const User& reader) const;
    QJsonObject message(const Message& message, const User& reader) const;
    QJsonObject ban(const Ban& ban) const;
    QJsonObject settings(const Chat& channel) const;
    QJsonValue avatar(const User& user) const;

    // Adds the hash of a page; null when the app has this page already.
    static QJsonValue unlessKnown(QJsonObject page, const QString& hash);
    static QString hash(const QJsonObject& page);

private:
    const World& m_world;
    const PaidBans& m_bans;

    QJsonValue picture(const QString& file) const;

    const User& known(const QString& uid) const;
};
