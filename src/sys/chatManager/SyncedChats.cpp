#include "sys/chatManager/SyncedChats.h"

#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/OpenChat.h"
#include "utils/Convert.h"
#include "utils/findFirst.h"
#include "vo/ChatVO.h"

#include <QSet>

#include <algorithm>

SyncedChats::Chat SyncedChats::find(const QString& uid) const { return findByUid(m_all, uid); }

bool SyncedChats::add(const Chat& chat)
{
    SinceAsked::onJoined(chat->uid());
    if (std::find(m_all.begin(), m_all.end(), chat) != m_all.end())
        return false;
    m_all.push_back(chat);
    return true;
}

SyncedChats::Chat SyncedChats::remove(const QString& uid)
{
    const Chat chat = find(uid);
    std::erase(m_all, chat);
    return chat;
}

void SyncedChats::clear()
{
    for (const Chat& chat : std::exchange(m_all, {}))
        chat->dispose();
}

void SyncedChats::take(const QJsonObject& record, const SinceAsked& since)
{
    const Chat chat = KnownChats::fill(record, since);
    if (chat && !find(chat->uid()))
        m_all.push_back(chat);
}

void SyncedChats::restore(const QJsonObject& record, const SinceAsked& since)
{
    const QString uid = Convert::toText(record["uid"]);
    if (uid.isEmpty() || since.isGone(uid) || find(uid))
        return;
    const Chat known = KnownChats::find(uid);
    m_all.push_back(known ? known : make<ChatVO>(record));
}

void SyncedChats::endMissing(
    const QJsonArray& answer, const SinceAsked& since, const std::function<bool(const ChatVO&)>& isBeyond)
{
    QSet<QString> answered;
    for (const QJsonValue& record : answer)
        answered.insert(Convert::toText(record["uid"]));
    const Chats all = m_all;
    for (const Chat& chat : all) {
        const QString uid = chat->uid();
        if (answered.contains(uid) || since.isNew(uid) || chat == OpenChat::chat() || isBeyond(*chat))
            continue;
        std::erase(m_all, chat);
        KnownChats::end(chat);
    }
}
