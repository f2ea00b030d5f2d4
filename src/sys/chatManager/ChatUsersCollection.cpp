#include "sys/chatManager/ChatUsersCollection.h"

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

Users& present() { return presence().users; }

Users::iterator find(const QString& uid)
{
    return std::find_if(present().begin(), present().end(), [&](const auto& user) { return user->uid() == uid; });
}
}

const Users& ChatUsersCollection::users() { return present(); }

bool ChatUsersCollection::isKnown() { return presence().isKnown; }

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
    S_USERLIST_CHANGED.invoke();
}

void ChatUsersCollection::remove(const QString& uid)
{
    const auto user = find(uid);
    if (user == present().end())
        return;
    present().erase(user);
    S_USERLIST_CHANGED.invoke();
}

void ChatUsersCollection::clear()
{
    if (present().empty() && !isKnown())
        return;
    presence() = {};
    S_USERLIST_CHANGED.invoke();
}
