/*
 * Gathers the uids of contacts, private partners and members of the open chat in one set, so that
 * somebody who appears in several places is asked for once, and hands it to ProfileQueue.
 */
#include "sys/usersManager/renewProfiles.h"

#include "sys/chatManager/ChatManager.h"
#include "sys/contactsManager/ContactsManager.h"
#include "sys/usersManager/ProfileQueue.h"
#include "vo/ChatVO.h"
#include "vo/users/ContactVO.h"

#include <QSet>

void renewProfiles()
{
    QSet<QString> uids;
    if (const auto* contacts = ContactsManager::getContacts())
        for (const auto& contact : *contacts)
            uids.insert(contact->uid());
    for (const auto& chat : ChatManager::allChats())
        if (const auto partner = chat->isBetweenTwo() ? chat->partner() : nullptr)
            uids.insert(partner->uid());
    if (const auto open = ChatManager::getCurrentChat())
        for (const auto& member : open->users())
            uids.insert(member->uid());
    // One call is enough for people without a uid, because null and empty strings are equal.
    uids.remove(QString());
    ProfileQueue::renew(uids);
}
