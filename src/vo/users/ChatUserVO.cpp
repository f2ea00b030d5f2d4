/*
 * Joins what belongs to one membership, the role and the secrecy, with the user's record that
 * UsersManager supplies. While the member is secret, the record's picture is hidden.
 */
#include "vo/users/ChatUserVO.h"

#include "sys/imageManager/LocalAvatars.h"
#include "sys/usersManager/UsersManager.h"
#include "utils/Convert.h"

ChatUserVO::ChatUserVO(const QJsonObject& member)
    : UserView(UsersManager::getUserByChatUserObject(member))
    , m_role(Convert::asText(member["role"]))
    , m_secretMode(Convert::looseEquals1(member["anonym"]))
{
}

// Takes over just the ban; role and secrecy change through their setters.
void ChatUserVO::update(const QJsonObject& member)
{
    if (m_user)
        m_user->fillPaidBanData(member);
}

QString ChatUserVO::avatarURL() const { return m_secretMode ? LocalAvatars::SECRET : UserView::avatarURL(); }

void ChatUserVO::dispose()
{
    UserView::dispose();
    banData = nullptr;
}
