#pragma once

#include <QJsonObject>
#include <QString>

// A user as the iOS views take him.
struct IosChatUser {
    QString id {};
    QString avatar {};
    QString name {};

    QJsonObject toJson() const { return {{"id", id}, {"avatar", avatar}, {"name", name}}; }
};
