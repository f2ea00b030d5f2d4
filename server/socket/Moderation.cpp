/*
 * Lets those who rule a public channel ban, unban and kick people, set its mode and choose
 * moderators. A handler first gets the channel from ruled and then, except for the mode, the
 * person from target; either one has already sent the refusal when it comes back empty. After the
 * change announce saves the chat and tells the members. Refusals and events go out under
 * packet.method, which ruled sets, so it has to run before the others.
 */
#include "socket/Handling.h"
#include "socket/Residents.h"

namespace {
constexpr qint64 minute = 60;

// Brings back the "set" of the request; where the packet has none, the undefined value leaves the
// key out of the answer.
void refuse(const Packet& packet, const QString& reason) { packet.refuse(reason, {{"set", packet.data["set"]}}); }

// The channel that the packet names, when its sender may rule it; else the refusal goes out as `answer`.
Chat* ruled(Packet& packet, const char* answer)
{
    // Set before the checks, and used by announce later: a packet chatUserBan is answered as
    // userBan, whether it succeeds or not.
    packet.method = answer;
    Chat* chat = packet.ownChat();
    if (chat && chat->type == "public" && chat->isModerator(packet.sender.uid))
        return chat;
    refuse(packet, "You don't have right");
    return nullptr;
}

QString target(Packet& packet, const Chat& chat)
{
    const QString uid = packet.data["userUid"].toString();
    // The owner can't be a target, so no moderator can ban, kick or demote him. Membership is not
    // asked for: a stranger can be banned in advance.
    if (packet.bank.world.user(uid) && uid != chat.owner)
        return uid;
    refuse(packet, "Wrong user");
    return {};
}

// Also to the one it is about, who may have lost the membership by it.
void announce(Packet& packet, Chat& chat, const QJsonObject& event, const QString& uid)
{
    packet.bank.world.save(chat);
    packet.bank.sockets.toMembers(chat, packet.method.toLatin1().constData(), event);
    if (!chat.member(uid))
        packet.bank.sockets.toUser(uid, packet.method.toLatin1().constData(), event);
}

void ban(Packet& packet)
{
    Chat* chat = ruled(packet, "userBan");
    const QString uid = chat ? target(packet, *chat) : QString();
    if (uid.isEmpty())
        return;
    const qint64 now = World::now();
    const qint64 length = packet.data["time"].toInteger();
    // The app gives minutes and the clock counts seconds: a time of 10 ends 600 after now. Zero, a
    // missing or a negative time leaves the end at 0 instead of a moment in the past. The event
    // carries both times multiplied by 1000.
    const Ban ban {now, length > 0 ? now + length * minute : 0, packet.data["reason"].toString(), packet.sender.uid};
    // Bans are kept by uid, so a new ban replaces the one before it.
    chat->bans[uid] = ban;
    announce(packet, *chat,
        {{"chatUID", chat->uid}, {"userUid", uid}, {"banCreateTime", ban.created * 1000},
            {"banEndTime", ban.end * 1000}, {"moderatorUID", ban.moderator}, {"reason", ban.reason}},
        uid);
}

void unban(Packet& packet)
{
    Chat* chat = ruled(packet, "userUnban");
    const QString uid = chat ? target(packet, *chat) : QString();
    if (uid.isEmpty())
        return;
    chat->bans.remove(uid);
    announce(packet, *chat, {{"chatUID", chat->uid}, {"userUid", uid}}, uid);
}

void kick(Packet& packet)
{
    Chat* chat = ruled(packet, "userKick");
    const QString uid = chat ? target(packet, *chat) : QString();
    if (uid.isEmpty())
        return;
    // He leaves while he is still a member, so the exit is told before the kick.
    Residents::leave(packet.bank, *chat, *packet.bank.world.user(uid));
    chat->remove(uid);
    announce(packet, *chat, {{"chatUID", chat->uid}, {"userUid", uid}}, uid);
}

void setMode(Packet& packet)
{
    Chat* chat = ruled(packet, "setMode");
    if (!chat)
        return;
    chat->settings["mode"] = packet.data["mode"].toString();
    // The sender stands as the person concerned, so he hears of the new mode even if he is no
    // member.
    announce(packet, *chat, {{"chatUID", chat->uid}, {"mode", packet.data["mode"]}}, packet.sender.uid);
}

void setModerator(Packet& packet)
{
    const bool set = packet.data["set"].toBool();
    Chat* chat = ruled(packet, "chatModerator");
    const QString uid = chat ? target(packet, *chat) : QString();
    if (uid.isEmpty())
        return;
    // The role is kept in the membership, so somebody from outside becomes a member first. That
    // also makes sure that the lookup below finds him.
    if (!chat->member(uid))
        chat->members.push_back({.uid = uid});
    chat->member(uid)->role = set ? "moderator" : "user";
    const User& user = *packet.bank.world.user(uid);
    // The app drops the event when a field is missing; this address stands for no avatar.
    const QJsonValue avatar = user.avatar.isEmpty() ? "no_photo" : packet.bank.wire.avatar(user);
    announce(packet, *chat,
        {{"chatUID", chat->uid}, {"userUid", uid}, {"name", user.name}, {"avatar", avatar}, {"set", set},
            {"moderatorUID", packet.sender.uid}},
        uid);
}
}

Handlers Handling::moderation()
{
    return {
        {"chatUserBan", ban},
        {"chatUserUnban", unban},
        {"chatUserKick", kick},
        {"chatSetMode", setMode},
        {"chatSetModerator", setModerator},
    };
}
