/*
 * Reads one entry of the call history and answers what a list needs to show it. The constructor
 * copies the open fields, deciphers the support details and takes up the other party; title() and
 * the user's getters then draw on both. Without a user those getters give null texts.
 */
#include "vo/CallsHistoryItemVO.h"

#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/crypter/Crypter.h"
#include "sys/echo/echo.h"
#include "sys/usersManager/UsersManager.h"
#include "utils/Convert.h"
#include "utils/Json.h"

CallsHistoryItemVO::CallsHistoryItemVO(const QJsonObject& call)
    : m_id(Convert::toText(call["cID"]))
    , m_type(Convert::truthy(call["type"]))
    , m_state(Convert::toText(call["state"]))
    , m_view(Convert::truthy(call["view"]))
    , m_sTime(Convert::toNumber(call["sTime"]))
    , m_uTime(Convert::toNumber(call["uTime"]))
{
    if (const QString cipherText = Convert::asText(call["data"]); !cipherText.isEmpty())
        fillData(cipherText);
    // Only the first of the users is taken as the other party.
    if (const QJsonArray users = call["users"].toArray(); !users.isEmpty())
        m_user = UserUse(UsersManager::getUserByCallUserObject(users[0].toObject()));
}

void CallsHistoryItemVO::fillData(const QString& cipherText)
{
    // The signed-in user's uid is the key, so another user's data gives no object and m_data stays
    // as it was.
    const QJsonValue data = Json::parse(Crypter::decryptAES(cipherText, Auth::uid()));
    if (data.isObject())
        m_data = data.toObject();
    else
        echo("CallsHistoryItemVO", "fillData", "the data is damaged or another user's", true);
}

int CallsHistoryItemVO::pid() const { return Convert::toInt32(m_data["pid"]); }

void CallsHistoryItemVO::setUser(const std::shared_ptr<UserVO>& user)
{
    if (user != m_user.get())
        m_user = UserUse(user);
}

QString CallsHistoryItemVO::userUID() const { return m_user ? m_user->uid() : QString(); }

QString CallsHistoryItemVO::avatarURL() const { return m_user ? m_user->getAvatarURL() : QString(); }

const QString& CallsHistoryItemVO::title()
{
    // The support's title goes before the user's name, and the app's word for an unknown one comes
    // last. The result is kept, so setData() and setUser() count only before the first call.
    if (m_title.isEmpty())
        m_title = Convert::asText(m_data["pidTitle"]);
    if (m_title.isEmpty() && !userUID().isEmpty())
        m_title = m_user->getDisplayName();
    if (m_title.isEmpty())
        m_title = Lang::unknownName;
    return m_title;
}

void CallsHistoryItemVO::dispose()
{
    m_id = m_state = m_title = QString();
    m_data = {};
    m_sTime = m_uTime = std::numeric_limits<double>::quiet_NaN();
    m_user.release();
}
