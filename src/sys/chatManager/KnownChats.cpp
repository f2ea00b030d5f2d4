#include "sys/chatManager/KnownChats.h"

#include "sys/auth/OfSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/chatManager/ChatReading.h"
#include "sys/chatManager/LatestChats.h"
#include "sys/chatManager/OfflineChats.h"
#include "sys/chatManager/OpenChat.h"
#include "sys/errors/ErrorMessages.h"
#include "sys/php/PHP.h"
#include "sys/store/retryIfLost.h"
#include "type/ChatRoomType.h"
#include "utils/Convert.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"

#include <QHash>

#include <algorithm>
#include <cmath>

namespace {
// What the server says of a chat that is gone or closed to the user.
constexpr const char* goneErrors[]
    = {"chat.02", "chat.04", "chat.07", ErrorMessages::PHP_IRC_NO_CHAT, ErrorMessages::PHP_IRC_NO_ACCESS};

struct Records : QHash<QString, ChatManager::Chat> {
    ~Records()
    {
        // Whoever still holds one sees that it has ended.
        for (const auto& chat : std::as_const(*this))
            chat->dispose();
    }
};

constinit OfSession<Records> records;

// The last message may be an own one that left before the others were read.
ChatManager::Chat fillFrom(const ChatManager::Chat& chat, const QJsonObject& record)
{
    chat->setData(record);
    chat->update({{"unreaded", record["unreaded"]}});
    return chat;
}

void putIntoItsList(const ChatManager::Chat& chat)
{
    if (chat->type() == ChatRoomType::QUESTION)
        ChatNeighbours::answers.add(chat);
    else if (chat->type() == ChatRoomType::CHANNEL)
        ChatNeighbours::channels.add(chat);
    else
        LatestChats::add(chat);
}
}

ChatManager::Chat KnownChats::find(const QString& uid) { return records().value(OfflineChats::uidNow(uid)); }

ChatManager::Chat KnownChats::remember(const Chat& chat)
{
    if (chat->uid().isEmpty())
        return chat;
    Chat& known = records()[chat->uid()];
    if (!known)
        known = chat;
    return known;
}

ChatManager::Chat KnownChats::remember(const QJsonObject& record) { return remember(fillFrom(make<ChatVO>(), record)); }

ChatManager::Chat KnownChats::rename(const Chat& chat, const QString& newUID)
{
    const QString uid = chat->uid();
    const Chat other = records().value(newUID, chat);
    const Chat staying = other == OpenChat::chat() ? other : chat;
    const Chat going = staying == chat ? other : chat;
    records().remove(uid);
    records().insert(newUID, staying);
    // Whoever still has the other one finds this one by it.
    chat->setUid(newUID);
    LatestChats::rename(uid, newUID);
    SinceAsked::onJoined(newUID);
    const auto& last = going->messageVO();
    if (last && (!staying->messageVO() || last->created() > staying->messageVO()->created()))
        ChatReading::setLast(staying, last->rawObject());
    if (!staying->locked())
        staying->setPin(going->pin());
    if (staying->draft.isEmpty())
        staying->draft = going->draft;
    return staying;
}

void KnownChats::ask(const QString& uid, const Answer<PHPRespond, SinceAsked>& reply)
{
    const auto onReply = [=, since = SinceAsked()](const PHPRespond& respond) {
        if (!retryIfLost(respond, [=] { ask(uid, reply); }))
            reply(respond, since);
    };
    PHP::chat_get(onReply, uid, true, false);
}

void KnownChats::renew(const QString& uid)
{
    ask(uid, [](const PHPRespond& respond, const SinceAsked& since) {
        const Chat chat = take(respond, since);
        if (!chat)
            return;
        LatestChats::place(chat);
        ChatManager::S_CHAT_UPDATED.invoke(chat);
        ChatManager::S_CHAT_UNREADED_UPDATED.invoke(chat);
    });
}

ChatManager::Chat KnownChats::take(const PHPRespond& respond, const SinceAsked& since)
{
    return respond.error ? nullptr : take(respond.data.toObject(), since);
}

ChatManager::Chat KnownChats::take(const QJsonObject& record, const SinceAsked& since)
{
    const auto chat = fill(record, since);
    if (chat)
        putIntoItsList(chat);
    return chat;
}

ChatManager::Chat KnownChats::fill(const QJsonObject& answered, const SinceAsked& since)
{
    const QString uid = Convert::toText(answered["uid"]);
    if (uid.isEmpty() || since.isGone(uid))
        return nullptr;
    const auto known = find(uid);
    if (!known)
        return remember(answered);
    QJsonObject record = since.corrected(answered);
    // A record without the key must not make the chat unreadable.
    if (Convert::asText(record["securityKey"]).isEmpty() && !known->securityKey().isEmpty())
        record["securityKey"] = known->securityKey();
    const auto channelData = known->channelData;
    fillFrom(known, record);
    if (since.isChanged(uid))
        known->channelData = channelData;
    return known;
}

qint64 KnownChats::timeOf(const QJsonValue& record)
{
    const double message = Convert::toNumber(record["message"]["created"]);
    const double seconds = message > 0 ? message : Convert::toNumber(record["created"]);
    return seconds > 0 ? Convert::toInt64(std::round(seconds * 1000)) : 0;
}

std::shared_ptr<QuestionVO> KnownChats::questionOf(const ChatVO& chat)
{
    const auto linked = chat.getQuestion();
    return linked || chat.questionID().isEmpty() ? linked : ChatNeighbours::questions.find(chat.questionID());
}

void KnownChats::end(const QString& name)
{
    const Chat chat = find(name);
    if (!chat)
        return;
    const QString uid = chat->uid();
    SinceAsked::onLeft(uid);
    if (!ChatNeighbours::answers.remove(uid) && !ChatNeighbours::channels.remove(uid))
        LatestChats::remove(uid);
    ChatManager::S_CHAT_ENDED.invoke(chat);
    if (chat == OpenChat::chat())
        ChatManager::closeChat();
    ChatManager::chatExit(uid);
    records().remove(uid);
    chat->dispose();
}

bool KnownChats::isGone(const PHPRespond& respond)
{
    return respond.error && std::ranges::any_of(goneErrors, [&](const char* code) {
        return respond.errorMsg.startsWith(QLatin1String(code));
    });
}

void KnownChats::endIfGone(const QString& uid)
{
    ask(uid, [uid](const PHPRespond& respond) {
        if (isGone(respond))
            end(uid);
    });
}
