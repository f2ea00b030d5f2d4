/*
 * Works out a title from the best source at hand: the current chat, the chat in the screen data,
 * one found by uid, and at last the bare data by its type. Once a chat is found, the data's type
 * no longer matters.
 */
#include "screens/chat/chatTitle.h"

#include "Config.h"
#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/usersManager/UsersManager.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/company/EntryPointVO.h"
#include "vo/screen/ChatScreenData.h"

namespace {
QString titleOf(const ChatVO& chat)
{
    if (chat.isPublicQuestion())
        return chat.nameOfAsker();
    const auto partner = chat.isBetweenTwo() ? chat.partner() : nullptr;
    // Between two people the partner's name is the title; without a partner or a name for him the
    // chat's own title is used.
    const QString name = partner ? chat.nameOf(partner->uid()) : QString();
    return name.isEmpty() ? chat.title() : name;
}

QString namesOf(const QStringList& uids)
{
    QStringList names;
    for (const QString& uid : uids)
        if (const auto user = UsersManager::getFullUserData(uid))
            names += user->getDisplayName();
    return names.join(QStringLiteral(", "));
}

QString titleOfSupport(int entryPoint)
{
    // The title of the entry point itself wins, and the general texts serve when it is unknown or
    // untitled.
    if (const auto point = Auth::getPhaseByID(entryPoint); point && !point->title.isEmpty())
        return point->title;
    return entryPoint == Config::EP_PAYMENTS ? Lang::paymentSupportTitle : Lang::textSupport;
}
}

QString chatTitle(const ChatScreenData& data)
{
    auto chat = ChatManager::getCurrentChat();
    if (!chat)
        chat = data.chatVO ? data.chatVO : ChatManager::getChatByUID(data.chatUID);
    if (chat)
        return titleOf(*chat);
    switch (data.type) {
    case ChatScreenType::User:
        return namesOf(data.usersUIDs);
    case ChatScreenType::Company:
        return titleOfSupport(data.pid);
    case ChatScreenType::Que:
        // Incognito is checked first, so such a question does not show its title here.
        return data.question && data.question->incognito() ? Lang::textIncognito.text()
            : data.question                                ? data.question->title()
                                                           : QString();
    default:
        return {};
    }
}
