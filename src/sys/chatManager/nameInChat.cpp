/*
 * Looks for a name in the chat first, then outside it, and answers with an ellipsis while neither
 * has one.
 */
#include "sys/chatManager/nameInChat.h"

#include "sys/chatManager/ChatManager.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/usersManager/nameOfUser.h"
#include "vo/ChatVO.h"

namespace {
const QString unknownPerson = QStringLiteral("\u2026");
}

QString nameInChat(const QString& chatUID, const QString& uid)
{
    const auto chat = ChatManager::getChatByUID(chatUID);
    const QString member = chat ? chat->nameOf(uid) : QString();
    const QString name = member.isEmpty() ? nameOfUser(uid, {}) : member;
    if (!name.isEmpty())
        return name;
    // Reached only when both gave nothing, so a known name starts no loading.
    UsersManager::getFullUserData(uid, true);
    return unknownPerson;
}
