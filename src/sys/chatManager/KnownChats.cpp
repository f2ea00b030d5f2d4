#include "sys/chatManager/KnownChats.h"

#include "platform/Delayed.h"
#include "sys/auth/inThisSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/chatManager/LatestChats.h"
#include "sys/chatManager/OfflineChats.h"
#include "sys/chatManager/OpenChat.h"
#include "sys/php/PHP.h"
#include "sys/ws/WS.h"
#include "type/ChatRoomType.h"
#include "utils/Convert.h"
#include "utils/findFirst.h"
#include "vo/ChatVO.h"

#include <cmath>
#include <deque>

namespace {
constexpr size_t keptRecents = 20;
constexpr int framesUntilNextTry = 120;

std::deque<ChatManager::Chat>& recents()
{
    static auto* chats = new std::deque<ChatManager::Chat>;
    return *chats;
}

ChatManager::Chat findListed(const QString& uid)
{
    if (const auto chat = LatestChats::find(uid))
        return chat;
    const auto channel = ChatNeighbours::channels.find(uid);
    return channel ? channel : ChatNeighbours::answers.find(uid);
}

void putIntoItsList(const ChatManager::Chat& chat)
{
    if (chat->type() == ChatRoomType::QUESTION)
        ChatNeighbours::answers.add(chat);
    else if (chat->type() == ChatRoomType::CHANNEL)
        ChatNeighbours::channels.add(chat);
    else
        LatestChats::add(chat);
    KnownChats::remember(chat);
}
}

ChatManager::Chat KnownChats::find(const QString& name)
{
    if (name.isEmpty())
        return nullptr;
    const QString uid = OfflineChats::uidNow(name);
    if (const auto& open = OpenChat::chat(); open && open->uid() == uid)
        return open;
    const auto recent = findByUid(recents(), uid);
    return recent ? recent : findListed(uid);
}

void KnownChats::ask(const QString& uid, const Answer<PHPRespond, SinceAsked>& reply)
{
    const auto onReply = [=, since = SinceAsked()](const PHPRespond& respond) {
        // No new connection will come and make anybody ask again.
        if (!respond.isNetworkError() || !WS::connected())
            return reply(respond, since);
        Delayed::answer(framesUntilNextTry, inThisSession([=] { ask(uid, reply); }));
    };
    PHP::chat_get(inThisSession(onReply), uid, true, false);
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

ChatManager::Chat KnownChats::fill(const QJsonObject& record, const SinceAsked& since)
{
    const QString uid = Convert::toText(record["uid"]);
    if (uid.isEmpty() || since.isGone(uid))
        return nullptr;
    const auto known = find(uid);
    if (!known)
        return make<ChatVO>(record);
    refill(known, record, since);
    return known;
}

qint64 KnownChats::timeOf(const QJsonValue& record)
{
    const double message = Convert::toNumber(record["message"]["created"]);
    const double seconds = message > 0 ? message : Convert::toNumber(record["created"]);
    return seconds > 0 ? Convert::toInt64(std::round(seconds * 1000)) : 0;
}

void KnownChats::refill(const Chat& chat, const QJsonObject& answered, const SinceAsked& since)
{
    QJsonObject record = since.corrected(answered);
    // A record without the key must not make the chat unreadable.
    if (Convert::asText(record["securityKey"]).isEmpty() && !chat->securityKey().isEmpty())
        record["securityKey"] = chat->securityKey();
    chat->setData(record);
}

std::shared_ptr<QuestionVO> KnownChats::questionOf(const ChatVO& chat)
{
    const auto linked = chat.getQuestion();
    return linked || chat.questionID().isEmpty() ? linked : ChatNeighbours::questions.find(chat.questionID());
}

void KnownChats::remember(const Chat& chat)
{
    if (findListed(chat->uid()) || findByUid(recents(), chat->uid()))
        return;
    recents().push_front(chat);
    if (recents().size() > keptRecents)
        recents().pop_back();
}

void KnownChats::end(const Chat& chat)
{
    if (!chat || chat->isDisposed())
        return;
    const QString uid = chat->uid();
    SinceAsked::onLeft(uid);
    std::erase(recents(), chat);
    if (!ChatNeighbours::answers.remove(uid) && !ChatNeighbours::channels.remove(uid))
        LatestChats::remove(uid);
    ChatManager::S_CHAT_ENDED.invoke(chat);
    if (chat == OpenChat::chat())
        ChatManager::closeChat();
    ChatManager::chatExit(uid);
    chat->dispose();
}

void KnownChats::clear()
{
    for (const auto& chat : std::exchange(recents(), {}))
        chat->dispose();
}
