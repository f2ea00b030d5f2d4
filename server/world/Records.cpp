/*
 * Answers questions about one chat from its own lists: who belongs to it, what somebody can read,
 * who may moderate or is banned. message and unreadFor search by halves, so messages must stay
 * sorted by id.
 */
#include "world/Records.h"

#include <algorithm>

Member* Chat::member(const QString& user)
{
    const auto found = std::ranges::find(members, user, &Member::uid);
    return found == members.end() ? nullptr : &*found;
}

Message* Chat::message(qint64 id)
{
    const auto found = std::ranges::lower_bound(messages, id, {}, &Message::id);
    // A removed message keeps its place in the list but counts as not found.
    return found == messages.end() || found->id != id || found->removed ? nullptr : &*found;
}

const Message* Chat::lastFor(const QString& user) const
{
    const auto found = std::find_if(
        messages.rbegin(), messages.rend(), [&](const Message& message) { return message.readableBy(user); });
    return found == messages.rend() ? nullptr : &*found;
}

int Chat::unreadFor(const QString& user) const
{
    const Member* reader = member(user);
    if (!reader)
        return 0;
    // With lastRead 5, counting starts at the first id above 5, whether or not message 5 is in the
    // list; the reader's own messages do not count.
    const auto first = std::ranges::upper_bound(messages, reader->lastRead, {}, &Message::id);
    return int(std::count_if(first, messages.end(),
        [&](const Message& message) { return message.author != user && message.readableBy(user); }));
}

bool Chat::isModerator(const QString& user) const
{
    const Member* found = member(user);
    return user == owner || (found && found->role == "moderator");
}

bool Chat::isBanned(const QString& user, qint64 now) const
{
    const auto ban = bans.find(user);
    return ban != bans.end() && (ban->end == 0 || ban->end > now);
}

void Chat::remove(const QString& user)
{
    std::erase_if(members, [&](const Member& member) { return member.uid == user; });
    // The first member left inherits the chat; a channel keeps its owner's uid even when he goes.
    if (owner == user && !members.empty() && type != "public") {
        owner = members.front().uid;
        members.front().role = "owner";
    }
}
