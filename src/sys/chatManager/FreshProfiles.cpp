/*
 * Asks for the profiles of people in the user's lists each time the connection is made or the app
 * becomes active. Their uids go to ProfileQueue, and when UsersManager signals full data, the
 * loaded messages of the open chat get the current pictures.
 */
#include "sys/chatManager/FreshProfiles.h"

#include "platform/Application.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/contactsManager/ContactsManager.h"
#include "sys/usersManager/ProfileQueue.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/ws/WS.h"
#include "type/ChatRoomType.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"
#include "vo/users/ContactVO.h"

namespace {
// Groups without a title are called after their members.
bool isNamedIn(const ChatVO& chat, const ChatUserVO& member)
{
    // With the title "Anna, Ben" Ben is asked for but Carl is not. Members of chats that are
    // neither groups nor private count only while their chat is open.
    if (chat.type() == ChatRoomType::GROUP)
        return chat.title().contains(member.name());
    return chat.type() == ChatRoomType::PRIVATE;
}

QStringList seenPeople()
{
    QStringList uids;
    if (const auto* contacts = ContactsManager::getContacts())
        for (const auto& contact : *contacts)
            uids += contact->uid();
    for (const auto& chat : ChatManager::allChats())
        for (const auto& member : chat->users())
            if (isNamedIn(*chat, *member))
                uids += member->uid();
    // In the open chat each member may be seen, named in the title or not.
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
    // The app may become active while offline; S_CONNECTED then brings the question later.
    if (WS::connected())
        ProfileQueue::renew(seenPeople());
}

// The loaded messages of the open chat have the pictures that their writers had then.
void onProfiles()
{
    const auto chat = ChatManager::getCurrentChat();
    if (!chat || chat->type() == ChatRoomType::COMPANY) // it has one for all
        return;
    // A copy of the list, since whoever hears S_MESSAGE_UPDATED may change the chat's own during
    // the loop.
    const auto messages = chat->messages();
    for (const auto& message : messages) {
        const QString former = message->avatar();
        const QString current = chat->getUserAvatar(message->userUID());
        // For a writer without a known picture the message keeps the one it has.
        if (current.isEmpty())
            continue;
        message->setAvatar(current);
        // Compares what the message gives back after the change, so that only messages that look
        // different are signalled.
        if (message->avatar() != former)
            ChatManager::S_MESSAGE_UPDATED.invoke(message);
    }
}
}

void FreshProfiles::init()
{
    WS::S_CONNECTED.add(&askAgain);
    Application::onActivate().add(&askAgain);
    UsersManager::S_USERS_FULL_DATA.add(&onProfiles);
}
