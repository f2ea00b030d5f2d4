/*
 * Gives tests of records a signed-in session and short ways to write their input as JSON literals.
 */
#pragma once

#include "support/StageTest.h"
#include "sys/auth/AuthState.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/usersManager/UsersManager.h"
#include "utils/Json.h"

#include <QJsonArray>
#include <QJsonObject>

// The signed-in user is "me", called Max.
class RecordsTest : public StageTest {
protected:
    RecordsTest()
    {
        AuthState& session = AuthState::get();
        session.key = "sessionKey";
        session.uid = "me";
        session.user = UsersManager::getUserByContactObject({{"uid", "me"}, {"name", "Max"}});
    }
    // Literals are read as UTF-8. Input that is no JSON object gives an empty object, not a
    // failure.
    static QJsonObject object(const char* json) { return Json::parse(QString::fromUtf8(json)).toObject(); }
    static QJsonArray list(const char* json) { return Json::parse(QString::fromUtf8(json)).toArray(); }
};
