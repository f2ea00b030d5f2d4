#pragma once

#include "Bank.h"

#include <QJsonObject>

// One packet of a signed-in app.
struct Packet {
    Bank& bank;
    Link& from;
    User& sender;
    QString method {};
    QJsonObject data {};

    Chat* ownChat() const; // the chat it names, when the sender belongs to it
    Chat* visitedChat() const; // or is open to him: a channel needs no subscription
    void refuse(const QString& reason, const QJsonObject& details = {}) const; // answers with the error
    void decline(const QString& reason, QJsonObject details) const; // the same, but nobody has done wrong
    void complain(const QString& reason) const; // for the log only
};

using Handler = void (*)(Packet&);
using Handlers = QMap<QString, Handler>;
