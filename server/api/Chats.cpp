/*
 * Serves the chats of all types: lists, messages, read marks, and the opening and changing of
 * private, group and support chats. Private and support chats are looked up first and opened only
 * if there is none, while a group is new each time. Leaving a chat that is no group merely sets
 * the member's hidden flag, which takes it off the list of latest() until the chat is started
 * again. privateWith() and groupOf() do the opening for several handlers.
 */
#include "api/Areas.h"
#include "world/Seed.h"

#include <QJsonArray>
#include <QRegularExpression>
#include <algorithm>

namespace {
// Entry points may share a title, but startSupport() compares the number: 113 and 137 lead to two
// chats that are both called "Payments support".
const QMap<int, QString> entryPoints {{30, "Support"}, {113, "Payments support"}, {137, "Payments support"},
    {133, "Video identification"}, {135, "Video identification"}, {136, "Video identification"},
    {138, "Questions support"}};

void markRead(Call& call, Chat& chat)
{
    // Whoever reads a chat without being a member has no read mark to move. If the mark is already
    // at the last message, nothing is saved.
    Member* me = chat.member(call.me().uid);
    if (!me || chat.messages.empty() || me->lastRead == chat.messages.back().id)
        return;
    me->lastRead = chat.messages.back().id;
    call.bank.world.save(chat);
}

// Who only looks at a question has a chat about it, too, but gave no answer.
bool isAnswer(Call& call, const Chat& chat)
{
    // A chat needs a message to count. That is enough without a question, with one that is not
    // public, or with the caller's own; for a public question of somebody else the caller must be
    // among those who answered.
    const Question* question = call.bank.questions.find(chat.question);
    const QString me = call.me().uid;
    return !chat.messages.empty()
        && (!question || !question->isPublic() || question->author == me
            || call.bank.questions.answerers(*question).contains(me));
}

QJsonValue latest(Call& call)
{
    // The field holds chat types separated by commas, and "que" stands for every chat about a
    // question, whatever its type.
    const QStringList ignored = call.text("ignore").split(',');
    const QString me = call.me().uid;
    call.bank.questions.all(); // whose answers are chats, too
    std::vector<std::pair<qint64, const Chat*>> found;
    for (const auto& [uid, chat] : call.bank.world.chats) {
        const Member* own = chat.member(me);
        const bool isAboutQuestion = !chat.question.isEmpty();
        if (!own || own->hidden || ignored.contains(isAboutQuestion ? "que" : chat.type))
            continue;
        if (isAboutQuestion && !isAnswer(call, chat))
            continue;
        const Message* last = chat.lastFor(me);
        // A chat without a message for the caller is placed by the time it was created.
        found.emplace_back(last ? last->created : chat.created, &chat);
    }
    // Newest first. With equal times the pointers decide, so the order among those chats has no
    // meaning.
    std::ranges::sort(found, std::greater());
    // A missing limit reads as 0 and becomes 1; 5000 becomes 1000. The outer min() keeps the loop
    // within the chats that were found.
    const auto limit = std::min(found.size(), size_t(std::clamp<qint64>(call.number("limit"), 1, 1000)));
    QJsonArray page;
    for (size_t i = 0; i < limit; ++i)
        page.append(call.show(*found[i].second));
    return Wire::unlessKnown({{"latest", page}}, call.text("hash"));
}

QJsonValue getMessages(Call& call)
{
    Chat& chat = call.chat("chatUID");
    const QString me = call.me().uid;
    // Access to the chat does not rule out a ban, so it is tested separately. The refusal carries
    // the ban as data for the app.
    if (chat.isBanned(me, World::now()))
        throw Refusal {"irc..04 You are banned", QJsonObject {{"banInfo", call.bank.wire.ban(chat.bans[me])}}};

    const qint64 below = -call.number("banan"); // "-120" asks for what came before message 120
    // When older messages are asked for, the limit of the app is ignored and up to 100 are sent.
    // Otherwise it is held between 1 and 100, and a missing one gives 1.
    const qsizetype limit = below > 0 ? 100 : std::clamp<qint64>(call.number("limit"), 1, 100);
    QJsonArray page;
    // Walks from the newest message back. Only messages that are added count towards the limit, so
    // those the caller may not read do not shorten the page.
    for (auto message = chat.messages.rbegin(); message != chat.messages.rend() && page.size() < limit; ++message)
        if (message->readableBy(me) && (below <= 0 || message->id < below))
            page.append(call.bank.wire.message(*message, call.me()));
    QJsonArray readers;
    for (const Member& member : chat.members)
        readers.append(QJsonObject {{"uid", member.uid}, {"lastID", member.lastRead}, {"dlvID", member.lastRead}});
    return Wire::unlessKnown({{"messages", page}, {"stat", readers}}, call.text("hash"));
}

QJsonValue get(Call& call)
{
    Chat& chat = call.chat("chatUID");
    // Marked before the chat is shown, so that the answer is made from the new state.
    if (call.flag("updateUnreaded"))
        markRead(call, chat);
    return call.show(chat);
}

QJsonValue updateUnreaded(Call& call)
{
    markRead(call, call.chat("chatUID"));
    return true;
}

Chat& privateWith(Call& call, const User& other, const QString& key = {})
{
    const QString me = call.me().uid;
    if (other.uid == me)
        throw Refusal {"chat.05 Nobody to talk with"};
    // The block works in one direction here: it stops the caller if the other user has blocked
    // him, not the other way round.
    if (other.blocks.contains(me))
        throw Refusal {"chat.04 No access"};
    if (Chat* known = call.bank.world.privateChat(me, other.uid)) {
        // A private chat that the caller removed is only hidden, so starting it again brings the
        // same one back. The key is used just for a chat that is opened below.
        known->member(me)->hidden = false;
        return *known;
    }
    return call.bank.world.open({.owner = me, .key = key, .members = {{.uid = other.uid}, {.uid = me}}});
}

Chat& groupOf(Call& call, QStringList uids)
{
    // The caller is a member from the start, so his own uid in the list does not add him twice.
    // The group is opened after all uids have been found; one unknown user means no group at all.
    Chat chat {.type = "group", .owner = call.me().uid, .members = {{.uid = call.me().uid, .role = "owner"}}};
    uids.removeDuplicates();
    for (const QString& uid : uids) {
        if (!call.bank.world.user(uid))
            throw Refusal {"chat.06 No user " + uid};
        if (!chat.member(uid))
            chat.members.push_back({.uid = uid});
    }
    return call.bank.world.open(std::move(chat));
}

QJsonValue start(Call& call)
{
    const QStringList uids = call.texts("userUIDS");
    if (uids.isEmpty())
        throw Refusal {"chat.12 No users"};
    // Two or more uids make a new group; a single one leads to the private chat with that user,
    // which may exist already.
    if (uids.size() > 1)
        return call.show(groupOf(call, uids));
    const User* other = call.bank.world.user(uids.first());
    if (!other)
        throw Refusal {"chat.06 No user " + uids.first()};
    return call.show(privateWith(call, *other));
}

QJsonValue startWithTrader(Call& call)
{
    const User* other = call.bank.world.userOfCommunity(call.number("orbifynid"));
    if (!other)
        throw Refusal {"chat.06 No user " + call.text("orbifynid")};
    return call.show(privateWith(call, *other));
}

QJsonValue startOffline(Call& call)
{
    static const QRegularExpression keyForm("^[A-Za-z0-9]{32}$");
    if (!keyForm.match(call.text("sKey")).hasMatch())
        throw Refusal {"chat.16 A key has 32 letters and digits"};
    return call.show(privateWith(call, call.user("userUID"), call.text("sKey")));
}

QJsonValue add(Call& call)
{
    Chat& chat = call.ownChat("chatUID");
    const QStringList uids = call.texts("userUIDs");
    if (uids.isEmpty())
        throw Refusal {"chat.08 Nobody to add"};
    // A private chat is never widened. If A adds C to the chat with B, a new group of A, B and C
    // is opened with A as its owner, and the private chat remains untouched.
    if (chat.type == "private") {
        QStringList all = uids;
        for (const Member& member : chat.members)
            all.append(member.uid);
        return call.show(groupOf(call, all));
    }
    if (chat.type != "group")
        throw Refusal {"chat.14 Wrong type of chat"};
    // All uids are checked before the first one is added, so a refused call leaves the group
    // unchanged.
    for (const QString& uid : uids)
        if (!call.bank.world.user(uid))
            throw Refusal {"chat.06 No user " + uid};
    for (const QString& uid : uids)
        if (!chat.member(uid))
            chat.members.push_back({.uid = uid});
    call.bank.world.save(chat);
    return QJsonObject {{"chatUID", chat.uid}};
}

QJsonValue remove(Call& call)
{
    Chat& chat = call.ownChat("chatUID");
    const QString uid = call.text("userUID");
    if (!chat.member(uid))
        throw Refusal {"chat.07 User is not in the chat"};
    // Members may take themselves out; to take out somebody else the caller must own the chat.
    if (uid != call.me().uid && chat.owner != call.me().uid)
        throw Refusal {"chat.15 Only the owner removes others"};
    // In a group the member really goes. In other types he can only hide the chat from himself,
    // and the other side keeps it with its messages.
    if (chat.type == "group")
        chat.remove(uid);
    else if (uid == call.me().uid)
        chat.member(uid)->hidden = true;
    else
        throw Refusal {"chat.14 Wrong type of chat"};
    call.bank.world.save(chat);
    return true;
}

QJsonValue setTopic(Call& call)
{
    Chat& chat = call.ownChat("chatUID");
    if (chat.type != "group")
        throw Refusal {"chat.14 Wrong type of chat"};
    chat.title = call.text("topic");
    call.bank.world.save(chat);
    return true;
}

QJsonValue setAvatar(Call& call)
{
    Chat& chat = call.ownChat("chatUID");
    if (chat.type != "group")
        throw Refusal {"chat.18 The avatar of this chat is fixed"};
    // An empty picture clears the avatar, and the answer is then null. A new one is stored under
    // the chat, so readableFile() gives it to the uploader and the members, not to everybody.
    chat.avatar = call.text("img").isEmpty()
        ? QString()
        : call.bank.world.keep({.name = "avatar", .owner = call.me().uid, .chat = chat.uid}, call.picture("img"));
    call.bank.world.save(chat);
    return chat.avatar.isEmpty() ? QJsonValue() : chat.avatar;
}

QJsonValue startSupport(Call& call)
{
    const int point = int(call.number("epID"));
    if (!entryPoints.contains(point))
        throw Refusal {"cmp..05 Wrong entry point"};
    // One chat is kept for each user and entry point; asking again shows it even if the user had
    // hidden it.
    for (auto& [uid, chat] : call.bank.world.chats)
        if (chat.type == "company" && chat.entryPoint == point && chat.member(call.me().uid)) {
            chat.member(call.me().uid)->hidden = false;
            return call.show(chat);
        }
    const QString support = Seed::support;
    return call.show(call.bank.world.open({.type = "company",
        .title = entryPoints[point],
        .owner = support,
        .entryPoint = point,
        .members = {{.uid = support}, {.uid = call.me().uid}}}));
}

// Answers null whatever is asked.
QJsonValue noCompany(Call&) { return {}; }
}

Methods Areas::chats()
{
    return {
        {"chat.hLatest", latest},
        {"chat.hGetMessages", getMessages},
        {"chat.get", get},
        {"chat.updateUnreaded", updateUnreaded},
        {"chat.start", start},
        {"chat.orbifynstart", startWithTrader},
        {"chat.startOffline", startOffline},
        {"chat.add", add},
        {"chat.remove", remove},
        {"chat.topic", setTopic},
        {"chat.setAvatar", setAvatar},
        {"company.startChat", startSupport},
        {"company.get", noCompany},
    };
}
