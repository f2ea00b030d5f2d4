#pragma once

#include "platform/Object.h"

#include <QString>

// Whether a watched user is online: one record for each, changed in place.
class OnlineStatus : public Object {
public:
    explicit OnlineStatus(QString uid)
        : uid(std::move(uid))
    {
    }

    const QString uid;
    bool online = false;
    QString status = QStringLiteral("offline"); // "online", "away", "dnd"
    // Connections by kind of device
    int web = 0;
    int desk = 0;
    int mob = 0;
};
