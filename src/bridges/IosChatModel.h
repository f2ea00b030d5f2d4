/*
 * Gathers a chat, its members and the user himself into one JSON object.
 */
#pragma once

#include "bridges/IosChatUser.h"

#include <QJsonArray>

#include <vector>

// A chat as the iOS views take it.
struct IosChatModel {
    QString id {};
    QString key {};
    QString type {};
    std::vector<IosChatUser> users {};
    QString authKey {};
    IosChatUser self {};

    // No members give an empty array, not a missing field. The result carries authKey readably, so
    // keep it out of logs.
    QJsonObject toJson() const
    {
        QJsonArray members;
        for (const IosChatUser& user : users)
            members.append(user.toJson());
        return {{"id", id}, {"key", key}, {"type", type}, {"users", members}, {"authKey", authKey},
            {"self", self.toJson()}};
    }
};
