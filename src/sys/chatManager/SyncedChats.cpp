#include "sys/chatManager/SyncedChats.h"

#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/OpenChat.h"
#include "utils/Convert.h"
#include "utils/findFirst.h"
#include "vo/ChatVO.h"

#include <algorithm>

SyncedChats::Chat SyncedChats::find(const QString& uid) const { return findByUid(m_all, uid); }

bool SyncedChats::add(const Chat& chat)
{
    m_left.remove(chat->uid());
    m_joined.insert(chat->uid());
    if (std::find(m_all.begin(), m_all.end(), chat) != m_all.end())
        return false;
    m_all.push_back(chat);
    return true;
}

SyncedChats::Chat SyncedChats::remove(const QString& uid)
{
    const Chat chat = find(uid);
    if (!chat)
        return nullptr;
    m_joined.remove(uid);
    m_left.insert(uid);
    std::erase(m_all, chat);
    return chat;
}

void SyncedChats::clear()
{
    for (const Chat& chat : std::exchange(*this, {}).m_all)
        chat->dispose();
}

void SyncedChats::onAsking()
{
    m_joined.clear();
    m_left.clear();
    m_news.clear();
}

void SyncedChats::take(const QJsonObject& record)
{
    const QString uid = Convert::toText(record["uid"]);
    if (uid.isEmpty() || m_left.contains(uid))
        return;
    Chat chat = KnownChats::find(uid);
    if (chat)
        KnownChats::refill(chat, record);
    else
        chat = make<ChatVO>(record);
    if (!find(uid))
        m_all.push_back(chat);
}

void SyncedChats::restore(const QJsonObject& record)
{
    const QString uid = Convert::toText(record["uid"]);
    if (uid.isEmpty() || m_left.contains(uid) || find(uid))
        return;
    const Chat known = KnownChats::find(uid);
    m_all.push_back(known ? known : make<ChatVO>(record));
}

void SyncedChats::removeMissing(const QJsonArray& answer, const std::function<bool(const ChatVO&)>& isBeyond)
{
    QSet<QString> staying = m_joined + m_news;
    for (const QJsonValue& record : answer)
        staying.insert(Convert::toText(record["uid"]));
    const Chats all = m_all;
    for (const Chat& chat : all) {
        if (staying.contains(chat->uid()) || chat == OpenChat::chat() || isBeyond(*chat))
            continue;
        std::erase(m_all, chat);
        KnownChats::end(chat);
    }
}
