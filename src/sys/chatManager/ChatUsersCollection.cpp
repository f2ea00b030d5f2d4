/*
 * Holds the people present in the open chat, and a flag that tells "nobody is there" from "not
 * known yet". set() and add() raise the flag at once; after expect() a timer raises it if no name
 * has come. S_USERLIST_CHANGED follows a change of either.
 */
#include "sys/chatManager/ChatUsersCollection.h"

#include "platform/Delayed.h"
#include "sys/auth/OfSession.h"
#include "vo/users/ChatUserVO.h"

#include <algorithm>

namespace {
using Users = std::vector<std::shared_ptr<ChatUserVO>>;

struct Presence {
    Users users {};
    bool isKnown = false;
};

constinit OfSession<Presence> presence;

// The server names those who are there, all at once or one by one, and nobody when nobody is.
constexpr double secondsUntilNamed = 3;

Users& present() { return presence().users; }

Users::iterator find(const QString& uid)
{
    return std::find_if(present().begin(), present().end(), [&](const auto& user) { return user->uid() == uid; });
}

void setKnown()
{
    // Only the first step to known is signalled, so a timer that ends after set() or add() changes
    // nothing.
    if (!std::exchange(presence().isKnown, true))
        ChatUsersCollection::S_USERLIST_CHANGED.invoke();
}
}

const Users& ChatUsersCollection::users() { return present(); }

bool ChatUsersCollection::isKnown() { return presence().isKnown; }

void ChatUsersCollection::expect()
{
    // The time counts from the latest call.
    Delayed::cancel(&setKnown);
    Delayed::seconds(secondsUntilNamed, &setKnown);
}

void ChatUsersCollection::set(const Users& users)
{
    presence() = {users, true};
    S_USERLIST_CHANGED.invoke();
}

void ChatUsersCollection::add(const std::shared_ptr<ChatUserVO>& user)
{
    if (const auto known = find(user->uid()); known != present().end())
        *known = user;
    else
        present().push_back(user);
    presence().isKnown = true;
    S_USERLIST_CHANGED.invoke();
}

void ChatUsersCollection::remove(const QString& uid)
{
    // The flag stays: when the last one leaves, the list is empty but still known.
    const auto user = find(uid);
    if (user == present().end())
        return;
    present().erase(user);
    S_USERLIST_CHANGED.invoke();
}

void ChatUsersCollection::clear()
{
    // Otherwise the timer of the chat just left could mark the next one as known too early.
    Delayed::cancel(&setKnown);
    // An empty but known list goes on, since becoming unknown is a change, too.
    if (present().empty() && !isKnown())
        return;
    presence() = {};
    S_USERLIST_CHANGED.invoke();
}
