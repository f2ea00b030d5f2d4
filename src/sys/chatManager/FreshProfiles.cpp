#include "sys/chatManager/FreshProfiles.h"

#include "platform/Application.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/contactsManager/ContactsManager.h"
#include "sys/usersManager/ProfileQueue.h"
#include "sys/ws/WS.h"
#include "type/ChatRoomType.h"
#include "vo/ChatVO.h"
#include "vo/users/ContactVO.h"

namespace {
QStringList seenPeople()
{
    QStringList uids;
    if (const auto* contacts = ContactsManager::getContacts())
        for (const auto& contact : *contacts)
            uids += contact->uid();
    for (const auto& chat : ChatManager::allChats())
        if (const auto partner = chat->type() == ChatRoomType::PRIVATE ? chat->partner() : nullptr)
            uids += partner->uid();
    if (const auto chat = ChatManager::getCurrentChat())
        for (const auto& member : chat->users())
            uids += member->uid();
    uids.removeAll(Auth::uid());
    uids.removeAll(QString());
    uids.removeDuplicates();
    return uids;
}

void askAgain()
{
    if (WS::connected())
        ProfileQueue::renew(seenPeople());
}
}

void FreshProfiles::init()
{
    WS::S_CONNECTED.add(&askAgain);
    Application::onActivate().add(&askAgain);
}
