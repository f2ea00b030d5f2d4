/*
 * Lets the console write, read and change chats in the names of the people in them. Texts are
 * encrypted with the chat's key and handed to Post, while likes, removals and moderation go
 * through bank.sockets as the packet of an app would. Orders about the partner's chat mean the
 * user whom guest() picks at that moment, so they can change their target when another app
 * connects. What they can't find is thrown as text, which the console turns into an error.
 */
#include "Log.h"
#include "Picture.h"
#include "console/Orders.h"
#include "socket/Post.h"
#include "socket/Residents.h"
#include "world/Payload.h"
#include "world/Seed.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <algorithm>

namespace {
QString say(Bank& bank, Chat& chat, const User& author, const QString& text)
{
    Post::send(bank, chat, author, bank.cipher.crypt(text, chat.textKey()));
    return Orders::ok;
}

// The chat of the partner with the user who came on line last.
Chat& partnerChat(Bank& bank)
{
    // The search gives a read-only chat; going through chat() by uid gives one that can be written
    // to, or throws when there is none.
    const Chat* chat = bank.world.privateChat(Orders::guest(bank).uid, Seed::partner);
    return Orders::chat(bank, chat ? chat->uid : "");
}

QString talk(Bank& bank, int count)
{
    const Chat& chat = partnerChat(bank);
    QStringList texts;
    // Removed messages are left out before counting, so COUNT means texts that can still be seen.
    for (const Message& message : chat.messages)
        if (!message.removed)
            texts += Payload::clear(bank.cipher, chat, message.text);
    // With 5 texts and a count of 2 the list starts at index 3. A count of 9 would give -4, which
    // becomes 0, so all 5 are shown.
    return "talk " + texts.mid(std::max<qsizetype>(0, texts.size() - count)).join(" | ");
}

// Somebody whom nobody knows writes to the user.
QString sayAsStranger(Bank& bank, const QString& text)
{
    const User& user = Orders::guest(bank);
    User& stranger = bank.world.meet("Stranger");
    Chat& chat = bank.world.open({.owner = stranger.uid, .members = {{.uid = stranger.uid}, {.uid = user.uid}}});
    say(bank, chat, stranger, text);
    // The answer names the new chat and then the stranger, so that a test can use both in later
    // orders such as sayin.
    return Orders::ok + " " + chat.uid + " " + stranger.uid;
}

// Records of every kind from the partner, with values that no app would write.
QString saySpoilt(Bank& bank, quint32 seed)
{
    Chat& chat = partnerChat(bank);
    const User& partner = Orders::user(bank, Seed::partner);
    // One Damage serves the whole loop, so the seed is set once and not anew for each record.
    Damage damage(seed);
    for (const QJsonObject& record : Payload::ofEveryKind(bank.world, chat, partner, Orders::guest(bank))) {
        const QByteArray whole = QJsonDocument(record).toJson();
        // Damage may leave text that no longer parses, which gives an empty object.
        const QJsonObject spoilt = QJsonDocument::fromJson(damage.of(whole)).object();
        // Records that became unreadable, and those that came through unchanged, are not sent. A
        // seed may therefore yield fewer messages than there are kinds, and the answer is ok even
        // if none went out.
        if (!spoilt.isEmpty() && spoilt != record)
            Post::send(bank, chat, partner, Payload::seal(bank.cipher, chat, spoilt));
    }
    return Orders::ok;
}

QString messages(const Bank& bank, const Chat& chat)
{
    QJsonArray list;
    for (const Message& message : chat.messages)
        if (!message.removed)
            list.append(QJsonObject {{"id", message.id}, {"mid", message.mid}, {"author", message.author},
                {"to", message.to}, {"text", Payload::clear(bank.cipher, chat, message.text)}});
    // The compact form has no line breaks, and those inside a text are escaped, so the answer
    // stays on one line.
    return QString::fromUtf8(QJsonDocument(list).toJson(QJsonDocument::Compact));
}

// What the packet of an app would do, in the name of somebody who may do it.
QString act(Bank& bank, const QString& actor, const char* method, const Chat& chat, QJsonObject data)
{
    // Set here for all callers, so that the data always names the same chat from which they chose
    // the actor.
    data["chatUID"] = chat.uid;
    // Nothing is returned from this, so the ok below says that the packet was handed over, not
    // what came of it.
    bank.sockets.act(actor, method, data);
    return Orders::ok;
}

// Shared by the orders in which a chat's owner decides about a user. It takes chat and user off
// the line and gives the rest to add, which fills in what is special to the method: for "c1 u2 on"
// add gets "on". add runs before the packet is sent, so if it throws, nothing happens.
QString rule(Bank& bank, const char* method, QString line, const std::function<void(QJsonObject&, const QString&)>& add)
{
    const Chat& chat = Orders::chat(bank, Orders::cut(line));
    QJsonObject data {{"userUid", Orders::user(bank, Orders::cut(line)).uid}};
    add(data, line);
    return act(bank, chat.owner, method, chat, data);
}

QString like(Bank& bank, QString line)
{
    const Chat& chat = Orders::chat(bank, Orders::cut(line));
    const User& guest = Orders::guest(bank);
    // The first member in the chat's list who is not the guest does it, so repeated likes come
    // from the same person while the list stays the same.
    const auto admirer
        = std::ranges::find_if(chat.members, [&](const Member& member) { return member.uid != guest.uid; });
    if (admirer == chat.members.end())
        throw QString("nobody is there to like it");
    return act(bank, admirer->uid, "msgReaction", chat, {{"id", line.toLongLong()}, {"reaction", "like"}});
}

QString remove(Bank& bank, QString line)
{
    Chat& chat = Orders::chat(bank, Orders::cut(line));
    const Message* message = chat.message(line.toLongLong());
    if (!message)
        throw "no message " + line;
    // The author is the actor, whoever that is, so the guest's own messages can be removed too.
    return act(bank, message->author, "msgRemove", chat, {{"id", message->id}});
}
}

OrderList Orders::chats(Bank& bank)
{
    return {
        {"say", "TEXT", "the partner writes to the user who came on line last",
            [&](const QString& text) { return say(bank, partnerChat(bank), user(bank, Seed::partner), text); }},
        {"spoil", "SEED", "he sends records of all kinds that are damaged",
            [&](const QString& seed) { return saySpoilt(bank, seed.toUInt()); }},
        {"talk", "COUNT", "the last texts between them in clear, oldest first",
            [&](const QString& count) { return talk(bank, count.toInt()); }},
        {"sayin", "CHAT USER TEXT", "the user writes in the chat",
            [&](QString line) {
                // Chat and user are cut in separate statements because the order of two cuts
                // within one call's arguments would not be fixed.
                Chat& where = chat(bank, cut(line));
                const User& author = user(bank, cut(line));
                return say(bank, where, author, line);
            }},
        {"stranger", "TEXT", "somebody whom nobody knows opens a chat with him",
            [&](const QString& text) { return sayAsStranger(bank, text); }},
        {"type", "CHAT USER", "the user is typing there",
            [&](QString line) {
                const Chat& where = chat(bank, cut(line));
                Residents::type(bank, where, user(bank, line));
                return ok;
            }},
        {"like", "CHAT MESSAGE", "another member likes the message",
            [&](const QString& line) { return like(bank, line); }},
        {"remove", "CHAT MESSAGE", "its author removes the message",
            [&](const QString& line) { return remove(bank, line); }},
        {"moderator", "CHAT USER on|off", "the owner appoints or dismisses a moderator",
            [&](const QString& line) {
                return rule(bank, "chatSetModerator", line,
                    [](QJsonObject& data, const QString& word) { data["set"] = isOn(word); });
            }},
        {"banin", "CHAT USER MINUTES", "the owner bans the user; 0 is for ever",
            [&](const QString& line) {
                // Comes before the ban, so that the first refusal it causes is already expected.
                Log::expect("You are banned");
                return rule(bank, "chatUserBan", line, [](QJsonObject& data, const QString& minutes) {
                    // A missing or unreadable number becomes 0 as well, and so a ban for ever.
                    data["time"] = minutes.toInt();
                    data["reason"] = "Rude words";
                });
            }},
        {"unbanin", "CHAT USER", "and forgives him",
            [&](const QString& line) {
                return rule(bank, "chatUserUnban", line, [](QJsonObject&, const QString&) {});
            }},
        {"mode", "CHAT MODE", "who may write: all, moderated or owner",
            [&](QString line) {
                const Chat& where = chat(bank, cut(line));
                return act(bank, where.owner, "chatSetMode", where, {{"mode", line}});
            }},
        {"echo", "on|off", "whether the partner answers",
            [&](const QString& word) {
                // Changes the partner himself, so it holds for his chats with other users too.
                user(bank, Seed::partner).manner = isOn(word) ? "echo" : "";
                return ok;
            }},
        {"online", "USER on|off", "somebody who lives here comes or goes",
            [&](QString line) {
                User& person = user(bank, cut(line));
                // Set before the others are told, so that the news and the state agree.
                // Talks::hear() also reads it and ignores calls to somebody who is away.
                person.present = isOn(line);
                bank.sockets.tellPresence(person.uid);
                return ok;
            }},
        {"rename", "USER NAME", "he has a new name, and a new picture with it",
            [&](QString line) {
                User& person = user(bank, cut(line));
                person.name = line;
                // The picture is made from the name alone: "Bo" gives the prefix and 426f, the hex
                // of its UTF-8 bytes. The same name thus gives the same picture again.
                person.avatar = Picture::prefix + QString::fromLatin1(line.toUtf8().toHex());
                bank.world.save(person);
                return ok;
            }},
        {"messages", "CHAT", "the chat's messages in clear, oldest first, as one line of JSON",
            [&](const QString& uid) { return "messages " + messages(bank, chat(bank, uid)); }},
    };
}
