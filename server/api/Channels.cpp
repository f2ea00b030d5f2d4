/*
 * Serves the public channels: their list, opening and closing, settings, subscribers, bans and
 * bots. Reading and subscribing go through channel(), which asks for no membership, while changes
 * to the channel itself go through moderated(). A handler alters the stored chat in place and then
 * saves it; checks that can refuse come before the change. getTopReactions() differs in that it
 * takes any chat the caller may read.
 */
#include "api/Areas.h"

#include "socket/Residents.h"

#include <QJsonArray>

namespace {
const QStringList modes {"all", "moderated", "owner"};
const QStringList settingNames {"mode", "info", "back", "cover", "categories", "languages"};

void changeSetting(Chat& channel, const QString& name, const QString& value)
{
    // Only the mode has a fixed set of values; the other settings take any text. The throw comes
    // before the assignment, so a refused setting leaves the channel as it was.
    if (!settingNames.contains(name) || (name == "mode" && !modes.contains(value)))
        throw Refusal {"irc..05 Wrong setting " + name};
    channel.settings[name] = value;
}

QJsonValue list(Call& call)
{
    QJsonArray channels;
    // Public chats that belong to a question are left out of the list.
    for (const auto& [uid, chat] : call.bank.world.chats)
        if (chat.type == "public" && chat.question.isEmpty())
            channels.append(call.show(chat));
    return Wire::unlessKnown({{"channels", channels}}, call.text("hash"));
}

QJsonValue start(Call& call)
{
    const QString me = call.me().uid;
    // The chat is built apart from the world and opened at the end, so a wrong setting leaves no
    // half-made channel behind.
    Chat chat {.type = "public", .title = call.base64("topic"), .owner = me, .members = {{.uid = me, .role = "owner"}}};
    // Without a type the mode is "all". The settings are applied afterwards and win: type "owner"
    // with a mode of "moderated" in the settings ends as "moderated".
    changeSetting(chat, "mode", call.text("type").isEmpty() ? "all" : call.text("type"));
    const QJsonObject settings = call.fields["settings"].toObject();
    for (auto setting = settings.begin(); setting != settings.end(); ++setting)
        changeSetting(chat, setting.key(), setting.value().toString());
    return call.show(call.bank.world.open(std::move(chat)));
}

QJsonValue setTopic(Call& call)
{
    Chat& chat = call.moderated("chatUID");
    chat.title = call.flag("b64") ? call.base64("topic") : call.text("topic");
    call.bank.world.save(chat);
    return true;
}

QJsonValue updateSetting(Call& call)
{
    Chat& chat = call.moderated("cuid");
    changeSetting(chat, call.text("k"), call.text("val"));
    call.bank.world.save(chat);
    return true;
}

QJsonValue getSettings(Call& call) { return call.bank.wire.settings(call.channel("uid")); }

QJsonValue setAvatar(Call& call)
{
    Chat& chat = call.moderated("chatUID");
    // picture() refuses bad data before keep() is called, so the old avatar stays in that case.
    chat.avatar = call.bank.world.keep({.name = "avatar", .owner = call.me().uid}, call.picture("img"));
    call.bank.world.save(chat);
    return chat.avatar;
}

QJsonValue close(Call& call)
{
    const Chat& chat = call.moderated("uid");
    // Having a say in the channel is not enough to close it; the caller must be its owner.
    if (chat.owner != call.me().uid)
        throw Refusal {"irc..04 No access"};
    call.bank.world.close(chat.uid);
    return true;
}

QJsonValue subscribe(Call& call)
{
    Chat& chat = call.channel("cuid");
    // channel() does not look at bans, so it has to be done here, or a banned user could simply
    // subscribe again.
    if (chat.isBanned(call.me().uid, World::now()))
        throw Refusal {"irc..04 You are banned"};
    // Subscribing twice is no error and adds no second member.
    if (!chat.member(call.me().uid))
        chat.members.push_back({.uid = call.me().uid});
    call.bank.world.save(chat);
    return true;
}

QJsonValue unsubscribe(Call& call)
{
    Chat& chat = call.channel("cuid");
    if (chat.owner == call.me().uid)
        throw Refusal {"irc..04 The owner stays"};
    chat.remove(call.me().uid);
    call.bank.world.save(chat);
    return true;
}

QJsonValue getBans(Call& call)
{
    const Chat& chat = call.moderated("chatUID");
    QJsonArray banned;
    for (auto ban = chat.bans.begin(); ban != chat.bans.end(); ++ban) {
        // The ban list may still hold users that no longer exist and bans that are not in force
        // now; both are skipped.
        const User* user = call.bank.world.user(ban.key());
        if (!user || !chat.isBanned(ban.key(), World::now()))
            continue;
        QJsonObject entry = call.bank.wire.person(*user);
        entry["banInfo"] = call.bank.wire.ban(*ban);
        banned.append(entry);
    }
    return banned;
}

QJsonValue signBot(Call& call)
{
    Chat& chat = call.moderated("cuid");
    // An existing user of another type is refused just like an unknown uid.
    User* bot = call.bank.world.user(call.text("botUID"));
    if (!bot || bot->type != "bot")
        throw Refusal {"irc..03 No bot " + call.text("botUID")};
    // Only the word "delete" takes the bot out; any other action, also a missing one, adds it
    // unless it is there already.
    if (call.text("action") == "delete") {
        // Called while the bot is still a member of the chat; its membership ends on the next
        // line.
        Residents::leave(call.bank, chat, *bot);
        chat.remove(bot->uid);
    } else if (!chat.member(bot->uid)) {
        chat.members.push_back({.uid = bot->uid});
    }
    call.bank.world.save(chat);
    return true;
}

QJsonValue getTopReactions(Call& call)
{
    struct Score {
        int all = 0, mine = 0, messages = 0;
    };
    QMap<QString, Score> scores;
    for (const Message& message : call.chat("chatUID").messages) {
        // The first message of an author creates his score with zeros. If he wrote two messages
        // with 3 and 1 likes and the caller liked the first, the result is all 4, mine 1 and
        // messages 2.
        Score& score = scores[message.author];
        score.all += int(message.likes.size());
        score.mine += message.likes.contains(call.me().uid);
        ++score.messages;
    }
    QJsonArray result;
    // The map is sorted by uid, so the answer is not in order of likes.
    for (auto score = scores.begin(); score != scores.end(); ++score) {
        const User* author = call.bank.world.user(score.key());
        if (!author)
            continue; // but who got no likes may still have the best answer
        const QJsonObject user {{"uid", author->uid}, {"avatar", call.bank.wire.avatar(*author)},
            {"totalMessages", score->messages}, {"username", author->name}};
        result.append(QJsonObject {{"all", score->all}, {"mine", score->mine}, {"user", user}});
    }
    return result;
}
}

Methods Areas::channels()
{
    return {
        {"irc.channels", list},
        {"irc.start", start},
        {"irc.topic", setTopic},
        {"irc.updateSetting", updateSetting},
        {"irc.getSettings", getSettings},
        {"irc.setAvatar", setAvatar},
        {"irc.close", close},
        {"irc.signChannel", subscribe},
        {"irc.exitChannel", unsubscribe},
        {"irc.getBans", getBans},
        {"irc.signBotToChannel", signBot},
        {"irc.getTopReactions", getTopReactions},
    };
}
