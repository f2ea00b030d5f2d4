/*
 * Keeps track of who is where and tells the others: entering and leaving a chat, being online,
 * joining and losing a group, and the settings for push. The place of an app is kept in its link:
 * enter writes it, exit empties it, and the list of visitors is put together from the links and
 * from the residents' own visits. Changes of membership are not made here, only checked and passed
 * on. Some packets do no more than leave a line in the log.
 */
#include "Log.h"
#include "socket/Handling.h"
#include "socket/Residents.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <algorithm>

namespace {
// A missing field gives an empty list.
QStringList uidsOf(const QJsonValue& list) { return list.toVariant().toStringList(); }

// Who is in the chat besides the sender.
QJsonArray visitorsOf(const Packet& packet, const Chat& chat)
{
    QStringList present;
    for (const Member& member : chat.members)
        if (const User* user = packet.bank.world.user(member.uid); user && Residents::isIn(chat, *user))
            present.append(member.uid);
    // A channel is read without a subscription, too.
    for (const Link& link : packet.bank.sockets.all())
        if (link.chat == chat.uid && !link.user.isEmpty())
            present.append(link.user);
    // Somebody with two devices, or who is found both as a member and by his link, would be listed
    // twice.
    present.removeDuplicates();
    present.removeAll(packet.sender.uid);
    QJsonArray result;
    for (const QString& uid : present)
        result.append(packet.bank.wire.visitor(chat, *packet.bank.world.user(uid)));
    return result;
}

// An app has to take both: a list, and a packet for each, which may be none.
bool areNamedOneByOne(const Chat& chat) { return chat.type == "public" && chat.uid.back().digitValue() % 2 == 1; }

void enter(Packet& packet)
{
    Chat* chat = packet.visitedChat();
    if (!chat)
        return packet.refuse("No access");
    // From here on the device counts as a visitor for those who enter after it.
    packet.from.chat = chat->uid;
    QJsonObject arrival = packet.bank.wire.visitor(*chat, packet.sender);
    arrival["chatUID"] = chat->uid;
    packet.bank.sockets.toMembers(*chat, "chatUserEnter", arrival, &packet.from);
    const QJsonArray visitors = visitorsOf(packet, *chat);
    // A public channel whose uid ends in an odd digit, such as "c17", gets a packet for each
    // visitor; "c18" gets one list. A last character that is no digit has the value -1, and -1 % 2
    // is -1, so it gets the list as well. So do chats that are not public.
    if (!areNamedOneByOne(*chat))
        return packet.bank.sockets.to(
            packet.from, "chatUserEnter", QJsonObject {{"chatUID", chat->uid}, {"users", visitors}});
    for (const QJsonValue& each : visitors) {
        QJsonObject visitor = each.toObject();
        visitor["chatUID"] = chat->uid;
        packet.bank.sockets.to(packet.from, "chatUserEnter", visitor);
    }
}

void exit(Packet& packet)
{
    // The old place is read and emptied in one step; whether it was the chat named decides below
    // if a failed lookup is worth a complaint.
    const bool wasThere = std::exchange(packet.from.chat, {}) == packet.data["chatUID"].toString();
    if (const Chat* chat = packet.visitedChat())
        packet.bank.sockets.toMembers(
            *chat, "chatUserExit", QJsonObject {{"chatUID", chat->uid}, {"userUid", packet.sender.uid}}, &packet.from);
    else if (!wasThere) // who is removed from it still says that he goes
        packet.complain("no such chat");
}

void usersOnline(Packet& packet)
{
    // Those who are offline are left out. The list is sent even when it is empty, so the app gets
    // its answer.
    QJsonArray online;
    for (const QString& uid : uidsOf(packet.data["uids"]))
        if (packet.bank.sockets.isOnline(uid))
            online.append(packet.bank.sockets.presence(uid));
    packet.bank.sockets.to(packet.from, "usersOnline", online);
}

// The new list replaces the old one, and a packet without uids empties it.
void observe(Packet& packet) { packet.from.observed = uidsOf(packet.data["uids"]); }

// The members changed through the API; this tells the others.
void membersChanged(Packet& packet, bool added)
{
    Chat* chat = packet.bank.world.chat(packet.data["chatUID"].toString());
    // The field may hold one uid or a list; both become a list, so the checks below need one loop.
    const QStringList uids = uidsOf(packet.data["userUid"]).isEmpty() ? QStringList {packet.data["userUid"].toString()}
                                                                      : uidsOf(packet.data["userUid"]);
    // Who has just left is no member any more but still reports it, so naming oneself is enough.
    if (!chat || (!chat->member(packet.sender.uid) && !uids.contains(packet.sender.uid)))
        return packet.refuse("No access");
    // In a group the news has to agree with the stored members before anything is sent: for an
    // addition each uid must be a member, for a removal none may be. One that does not fit stops
    // the whole packet.
    for (const QString& uid : uids)
        if (chat->type == "group" && (chat->member(uid) != nullptr) != added)
            return packet.refuse(uid + (added ? " is no member" : " is still a member"));
    const QJsonObject news {{"chatUID", chat->uid}, {"userUid", packet.data["userUid"]}};
    packet.bank.sockets.toMembers(*chat, packet.method.toLatin1().constData(), news);
    // Those who were removed are no longer reached as members, so they are told by their uid.
    if (!added)
        for (const QString& uid : uids)
            if (!chat->member(uid))
                packet.bank.sockets.toUser(uid, "chatUserRemove", news);
}

void userAdd(Packet& packet) { membersChanged(packet, true); }

void userRemove(Packet& packet) { membersChanged(packet, false); }

void pushAllow(Packet& packet)
{
    const bool on = packet.data["mode"].toBool();
    // With a chat of the sender the choice belongs to his membership there; otherwise it holds for
    // his account.
    if (Chat* chat = packet.ownChat()) {
        chat->member(packet.sender.uid)->push = on;
        packet.bank.world.save(*chat);
    } else {
        packet.sender.push = on;
        packet.bank.world.save(packet.sender);
    }
    // Goes to the person and not just to the asking link, so that his other devices learn of it.
    packet.bank.sockets.toUser(packet.sender.uid, "pushAllow", packet.data);
}

// There is no push service here; the log shows what it would bring.
void push(Packet& packet)
{
    // Where customData or its text is missing, this is an empty string and the line is logged all
    // the same.
    QString text = packet.data["customData"].toObject()["text"].toString();
    Log::note("PUSH " + packet.data["type"].toString() + " to " + uidsOf(packet.data["uid"]).join(',') + ": "
        + text.replace("{name}", packet.sender.name));
}

// Wants no answer; the log shows what it says.
void note(Packet& packet)
{
    // Several packets share this handler, and the method in front tells them apart.
    Log::note(packet.method + ' ' + QJsonDocument(packet.data).toJson(QJsonDocument::Compact));
}
}

Handlers Handling::presence()
{
    return {
        {"chatUserEnter", enter},
        {"chatUserExit", exit},
        {"chatUserAdd", userAdd},
        {"chatUserRemove", userRemove},
        {"usersOnline", usersOnline},
        {"userObserve", observe},
        {"pushAllow", pushAllow},
        {"sleepStatus", note},
        {"pushToUser", push},
        {"getEntryPointNotifications", note},
        {"getCompanyOnlineUsers", note},
        {"entryPointFinish", note},
        {"entryPointForward", note},
        {"msgPushBadge", note},
        {"myStatus", note},
    };
}
