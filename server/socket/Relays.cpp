/*
 * Passes the payload of an app on to others without changing it: to a group, to the members of a
 * chat, or to a list of people, as the mode says. The receivers get the same envelope with the
 * sender, his address and the payload. A payload that the relay key does not open is noted in the
 * log but still goes on. Relays to people are also heard by the bank's talks, and some entry
 * points start an identification there after a while.
 */
#include "socket/Handling.h"

#include <QJsonDocument>

namespace {
const QStringList groups {"que", "public"};
const QList<int> identifications {133, 135, 136}; // the entry points at which the staff look at the user
constexpr int staffNeeds = 3000; // milliseconds

bool isReadable(const Packet& packet, const QJsonObject& payload)
{
    // The cipher stands in the payload itself or one level deeper, under "data". Without one there
    // is nothing to open, and the payload counts as readable.
    const QJsonValue cipher = payload["cpt"].isUndefined() ? payload["data"]["cpt"] : payload["cpt"];
    if (cipher.isUndefined())
        return true;
    const QString text = packet.bank.cipher.decrypt(cipher.toString(), packet.bank.options.relayKey);
    // A wrong key shows by its result: what comes out is no JSON object.
    return QJsonDocument::fromJson(text.toUtf8()).isObject();
}

void toGroup(Packet& packet, const QJsonObject& relay)
{
    const QString group = packet.data["group"].toString();
    const QString action = packet.data["action"].toString();
    QStringList& joined = packet.from.groups;
    if (!groups.contains(group))
        return packet.complain("no group " + group);
    // A second subscription matches none of the branches and changes nothing, so a group stands at
    // most once in the list.
    if (action == "subscribe" && !joined.contains(group)) {
        joined.append(group);
        packet.bank.paidBans.watch();
    } else if (action == "unsubscribe") {
        joined.removeAll(group);
    } else if (action == "send") {
        packet.bank.sockets.toGroup(group, "blackHole", relay); // its sender hears it, too
    }
}

void relay(Packet& packet)
{
    const QJsonValue mode = packet.data["mode"];
    const QJsonObject payload = packet.data["data"].toObject();
    if (!isReadable(packet, payload))
        packet.complain("the relay key does not open it");
    const QJsonObject relay {{"sender", packet.sender.uid}, {"ip", packet.from.address}, {"data", payload}};
    if (mode == "group")
        return toGroup(packet, relay);
    if (mode == "chat") {
        const Chat* chat = packet.visitedChat();
        return chat ? packet.bank.sockets.toMembers(*chat, "blackHole", relay, &packet.from)
                    : packet.complain("not a chat of the sender");
    }
    if (mode == "user")
        return;
    if (!mode.isArray())
        return packet.complain("nobody is addressed");
    // Here the mode itself is the list of uids. Somebody named twice still gets the relay once,
    // and the talks hear it once for him.
    QStringList uids = mode.toVariant().toStringList();
    uids.removeDuplicates();
    for (const QString& uid : uids) {
        packet.bank.sockets.toUser(uid, "blackHole", relay); // the sender's own device too
        packet.bank.talks.hear(packet.sender.uid, uid, payload);
    }
}

void startEntryPoint(Packet& packet)
{
    const int point = packet.data["pointId"].toInt();
    // The packet is gone when the timer fires, so the uid and the point are copied. Only the bank
    // is held by reference and has to outlive the wait. A missing pointId reads as 0, which is not
    // in the list.
    if (identifications.contains(point))
        QTimer::singleShot(staffNeeds,
            [&bank = packet.bank, user = packet.sender.uid, point] { bank.talks.identify(user, point, "docid"); });
}
}

Handlers Handling::relays() { return {{"blackHole", relay}, {"entryPointStart", startEntryPoint}}; }
