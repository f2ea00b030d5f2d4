/*
 * Writes, changes, removes and likes messages at the request of an app. The table at the end leads
 * from the packet's name to a handler, which looks up the chat, checks the sender's rights, and
 * then either changes the stored message and tells the members or hands the text to Post. Messages
 * that come as msgAdd or msgsAdd pass through one row of checks, and the first that fails is sent
 * back as the reason. The other handlers only write their complaints to the log.
 */
#include "Log.h"
#include "socket/Handling.h"
#include "socket/Post.h"

#include <QJsonArray>
#include <algorithm>

namespace {
constexpr auto duplicate = "Duplicate key"; // an app that missed the answer has sent it again

// The reason why a message may not stand in a chat; the app knows these words.
QString objection(Packet& packet, const Chat* chat, qint64 mid)
{
    const QString sender = packet.sender.uid;
    // A refusal left in the bank's faults goes before the real checks and is used up here: the
    // exchange empties it, so the next message is judged normally.
    if (!packet.bank.faults.refusal.isEmpty())
        return std::exchange(packet.bank.faults.refusal, {});
    if (!chat || !chat->admits(sender))
        return "You don't have right";
    if (chat->isBanned(sender, World::now()))
        return "You are banned";
    const QString mode = chat->settings.value("mode", "all");
    // Settings without a mode count as "all", which holds nobody back. In mode "owner" even a
    // moderator is refused unless he is the owner.
    if ((mode == "moderated" && !chat->isModerator(sender)) || (mode == "owner" && chat->owner != sender))
        return "Moderated channel";
    // One member who blocks the sender is enough here. Blocks are not looked at in other types of
    // chat, where people share the place with many.
    if (chat->type == "private")
        for (const Member& member : chat->members)
            if (const User* other = packet.bank.world.user(member.uid); other && other->blocks.contains(sender))
                return "You are blocked";
    if (const QString reason = packet.bank.questions.objection(*chat, packet.sender); !reason.isEmpty())
        return reason;
    const auto same = [&](const Message& message) { return message.mid == mid && message.author == sender; };
    // A mid of 0 means that the app gave none, so such messages are not compared. The author
    // counts as well, because two people's apps may choose the same number.
    if (mid != 0 && std::ranges::any_of(chat->messages, same))
        return duplicate;
    return {};
}

void addOne(Packet& packet, const QJsonObject& message)
{
    Chat* chat = packet.bank.world.chat(packet.data["chatUID"].toString());
    const qint64 mid = message["mid"].toInteger();
    // A duplicate is answered without a line in the log, the other reasons with one. The mid goes
    // back so that the app knows which message is meant. Past this point the chat exists, since a
    // missing one has been refused.
    if (const QString reason = objection(packet, chat, mid); !reason.isEmpty())
        return reason == duplicate ? packet.decline(reason, {{"mid", mid}}) : packet.refuse(reason, {{"mid", mid}});
    const bool anonymous = message["anonymous"].toBool();
    if (anonymous)
        Log::note("a message without a name");
    Post::send(packet.bank, *chat, packet.sender, message["text"].toString(), mid, anonymous);
}

// The asker's app writes the bill in the name of the one who answered.
void addAnswerInvoice(Packet& packet)
{
    Chat* chat = packet.ownChat();
    const auto isAnswerer = [&](const Member& member) { return member.uid != packet.sender.uid; };
    const auto answerer = chat ? std::ranges::find_if(chat->members, isAnswerer) : std::vector<Member>::iterator();
    // The order matters: without a chat the iterator belongs to no vector and must not be
    // compared. The first member who is not the sender counts as the one who answered.
    if (!chat || chat->question.isEmpty() || answerer == chat->members.end())
        return packet.complain("nobody has answered there");
    Post::send(packet.bank, *chat, *packet.bank.world.user(answerer->uid), packet.data["text"].toString());
}

void add(Packet& packet) { addOne(packet, packet.data); }

void addAll(Packet& packet)
{
    // Each is answered as if it had come alone.
    packet.method = "msgAdd";
    // The chat is the one named by the packet itself; the entries bring only text, mid and the
    // wish for no name. A refused entry does not stop those behind it.
    for (const QJsonValue& message : packet.data["msgs"].toArray())
        addOne(packet, message.toObject());
}

Message* named(Packet& packet, Chat* chat)
{
    // Takes a null chat too, so callers can pass on what visitedChat gives. If a message comes
    // back, the chat is there as well. One that the sender may not read is reported just like one
    // that does not exist.
    Message* message = chat ? chat->message(packet.data["id"].toInteger()) : nullptr;
    if (!message || !message->readableBy(packet.sender.uid)) {
        packet.complain("no such message");
        return nullptr;
    }
    return message;
}

void change(Packet& packet)
{
    Chat* chat = packet.visitedChat();
    Message* message = named(packet, chat);
    if (!message)
        return;
    // Who pays an invoice marks it as paid.
    if (message->author != packet.sender.uid && !message->text.startsWith(Message::invoiceMark))
        return packet.complain("a message of somebody else");
    Post::change(packet.bank, *chat, *message, packet.data["text"].toString());
}

void remove(Packet& packet)
{
    Chat* chat = packet.visitedChat();
    Message* message = named(packet, chat);
    if (!message)
        return;
    // A moderator's right over the messages of others holds in public channels alone; elsewhere
    // only the author removes.
    if (message->author != packet.sender.uid && !(chat->type == "public" && chat->isModerator(packet.sender.uid)))
        return packet.complain("a message of somebody else");
    // The message is marked and kept, not taken out of the chat.
    message->removed = true;
    packet.bank.world.save(*message);
    packet.bank.sockets.toMembers(*chat, "msgRemove", QJsonObject {{"chatUID", chat->uid}, {"id", message->id}});
}

void react(Packet& packet)
{
    Chat* chat = packet.visitedChat();
    Message* message = named(packet, chat);
    if (!message)
        return;
    const bool like = packet.data["reaction"] == "like";
    // Stops a second like as well as taking back one that was not given. So a uid stands at most
    // once in the likes, and removing one entry is enough.
    if (like == message->likes.contains(packet.sender.uid))
        return packet.complain("changes nothing");
    if (like)
        message->likes.append(packet.sender.uid);
    else
        message->likes.removeOne(packet.sender.uid);
    packet.bank.world.save(*message);
    // The event carries the text "like" for a like and the boolean false for one taken back.
    packet.bank.sockets.toMembers(*chat, "msgReaction",
        QJsonObject {{"chatUID", chat->uid}, {"id", message->id}, {"reaction", like ? QJsonValue("like") : false},
            {"userUID", packet.sender.uid}, {"username", packet.sender.name}});
}
}

Handlers Handling::messages()
{
    return {
        {"msgAdd", add},
        {"msgsAdd", addAll},
        {"addAnswerInvoice", addAnswerInvoice},
        {"msgChange", change},
        {"msgRemove", remove},
        {"msgReaction", react},
    };
}
