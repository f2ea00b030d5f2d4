/*
 * Keeps an ordered list of chat uids in step with the server's answers, while the chats themselves
 * are looked up in KnownChats. restore() fills it from the device, take() adds from an answer, and
 * endMissing() drops what the answer lacks, sparing what is new since the asking or beyond what
 * the page can tell. take() and restore() append, so sort() or moveUp() has to set the order.
 */
#include "sys/chatManager/SyncedChats.h"

#include "platform/Delayed.h"
#include "sys/auth/inThisSession.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/OpenChat.h"
#include "sys/php/PHP.h"
#include "sys/video/VideoUploader.h"
#include "utils/Convert.h"
#include "vo/ChatVO.h"

#include <QSet>

#include <algorithm>

SyncedChats::Chats SyncedChats::all() const
{
    // Uids without a chat in KnownChats are skipped, so this may be shorter than m_uids; sort()
    // drops them for good.
    Chats chats;
    chats.reserve(size_t(m_uids.size()));
    for (const QString& uid : m_uids)
        if (const Chat chat = KnownChats::find(uid))
            chats.push_back(chat);
    return chats;
}

SyncedChats::Chat SyncedChats::find(const QString& uid) const
{
    const Chat chat = KnownChats::find(uid);
    return chat && m_uids.contains(chat->uid()) ? chat : nullptr;
}

bool SyncedChats::add(const Chat& chat)
{
    const QString uid = KnownChats::remember(chat)->uid();
    SinceAsked::onJoined(uid);
    if (m_uids.contains(uid))
        return false;
    m_uids.append(uid);
    return true;
}

bool SyncedChats::remove(const QString& uid) { return m_uids.removeOne(uid); }

void SyncedChats::rename(const QString& uid, const QString& newUID)
{
    if (!m_uids.contains(uid))
        return;
    // Renaming a to c in [a, b, c] first gives [a, b], then [c, b]: the new uid doesn't stand
    // twice.
    m_uids.removeOne(newUID);
    m_uids.replace(m_uids.indexOf(uid), newUID);
}

void SyncedChats::sort()
{
    Chats chats = all();
    std::ranges::stable_sort(chats, std::greater(), [](const Chat& chat) { return chat->getTime(); });
    m_uids.clear();
    for (const Chat& chat : chats)
        m_uids.append(chat->uid());
}

bool SyncedChats::moveUp(const QString& uid)
{
    const auto second = [](const QString& chat) {
        const Chat found = KnownChats::find(chat);
        return found ? found->getTime() / 1000 : 0;
    };
    const auto from = m_uids.indexOf(uid);
    // Whole seconds are compared, so chats of the same second don't count as newer. With seconds
    // [50, 40, 45] the last goes to index 1, behind 50.
    const auto isNewer = [&, last = second(uid)](const QString& other) { return second(other) > last; };
    const auto to = std::ranges::find_if_not(m_uids, isNewer) - m_uids.begin();
    // A uid that is not in the list has `from` -1 and ends here too.
    if (to >= from)
        return false;
    m_uids.move(from, to);
    return true;
}

bool SyncedChats::updateTitles()
{
    const Chats chats = all();
    // Counts instead of stopping at the first hit, so that updateTitle() runs for each chat.
    return std::ranges::count_if(chats, &ChatVO::updateTitle) > 0;
}

void SyncedChats::take(const QJsonObject& record, const SinceAsked& since)
{
    const Chat chat = KnownChats::fill(record, since);
    if (chat && !m_uids.contains(chat->uid()))
        m_uids.append(chat->uid());
}

void SyncedChats::restore(const QJsonObject& record, const SinceAsked& since)
{
    const QString uid = Convert::toText(record["uid"]);
    if (uid.isEmpty() || since.isGone(uid) || find(uid))
        return;
    const Chat known = KnownChats::find(uid);
    const Chat chat = known ? known : KnownChats::remember(record);
    m_uids.append(chat->uid());
    if (chat->messageID() < 0) // when the whole list is there
        Delayed::answer(1, inThisSession([chat] { VideoUploader::dropGivenUp(chat); }));
}

bool SyncedChats::isBeyond(const QJsonArray& page, const ChatVO& chat)
{
    const bool isFull = page.size() >= PHP::WHOLE_PAGE;
    // A page that is not full has cut nothing off. Equal times count as beyond, for the cut may
    // lie between them.
    return chat.messageID() < 0 || (isFull && chat.getTime() <= KnownChats::timeOf(page.last()));
}

void SyncedChats::endMissing(
    const QJsonArray& answer, const SinceAsked& since, const std::function<bool(const ChatVO&)>& isBeyond)
{
    QSet<QString> answered;
    for (const QJsonValue& record : answer)
        answered.insert(Convert::toText(record["uid"]));
    // all() returns a separate list, so removing from m_uids doesn't disturb the loop.
    for (const Chat& chat : all()) {
        const QString uid = chat->uid();
        if (answered.contains(uid) || since.isNew(uid) || isBeyond(*chat))
            continue;
        // The user may have come there by another way.
        if (chat == OpenChat::chat()) {
            KnownChats::endIfGone(uid);
            continue;
        }
        // Whoever merges an answer announces the whole list in the end.
        m_uids.removeOne(uid);
        KnownChats::end(uid);
    }
}
