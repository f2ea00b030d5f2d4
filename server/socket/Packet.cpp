/*
 * Finds the chat that a packet names, by membership or by mere access, and gives handlers three
 * ways to say no: refuse logs and answers, decline only answers, complain only logs.
 */
#include "socket/Packet.h"

#include "Log.h"

Chat* Packet::ownChat() const
{
    Chat* chat = bank.world.chat(data["chatUID"].toString());
    return chat && chat->member(sender.uid) ? chat : nullptr;
}

Chat* Packet::visitedChat() const
{
    Chat* chat = bank.world.chat(data["chatUID"].toString());
    return chat && chat->admits(sender.uid) ? chat : nullptr;
}

void Packet::refuse(const QString& reason, const QJsonObject& details) const
{
    complain(reason);
    decline(reason, details);
}

void Packet::decline(const QString& reason, QJsonObject details) const
{
    details["error"] = true;
    details["reason"] = reason;
    details["chatUID"] = data["chatUID"];
    // The error goes under the packet's own method to the one link it came from, not to the
    // sender's other devices.
    bank.sockets.to(from, method.toLatin1().constData(), details);
}

void Packet::complain(const QString& reason) const { Log::refused("WS " + method, reason); }
