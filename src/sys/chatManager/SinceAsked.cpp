/*
 * Corrects answers that the server may have put together before something happened here.
 * Construction registers a set of notes in a process-wide list of weak pointers, and the static
 * on...() calls write into the sets still alive. Copies of one SinceAsked share one set, so a copy
 * held by a callback sees what was told after the asking. When the answer comes, corrected()
 * merges its record with the known chat and the notes. It has to be constructed no later than the
 * request, since earlier events are not noted.
 */
#include "sys/chatManager/SinceAsked.h"

#include "sys/chatManager/ChatReading.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/OpenChat.h"
#include "utils/Convert.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"

#include <QHash>
#include <QSet>

#include <vector>

namespace {
// What a change leaves of the answered record is older than what is known.
constexpr const char* changing[] = {"title", "avatar", "users", "pushAllowed", "settings"};

struct News {
    bool isJoined = false;
    bool isGone = false;
    bool isChanged = false;
    bool hasMessages = false;
    bool isRead = false;
    QSet<qint64> unread {}; // messages that count, since then or since the last reading
    QSet<qint64> removed {};
};

qint64 idOf(const QJsonValue& message) { return Convert::toInt64(Convert::toNumber(message["id"])); }

// The last message here is right, not the answered one.
bool isRight(const ChatMessageVO& last, const QJsonValue& answered, const News& news)
{
    // An id below zero is not one of the server's, so the ids can't be compared and the time of
    // creation decides.
    if (last.id() < 0)
        return last.created() >= Convert::toNumber(answered["created"]);
    // With 50 answered and then removed, the last one here may be 49: 50 <= 49 fails, but
    // `removed` holds 50, so 49 stands.
    return news.hasMessages && (idOf(answered) <= last.id() || news.removed.contains(idOf(answered)));
}

// Messages that the server had by then, and that have not come here yet.
int unheardIn(const QJsonObject& record, const ChatVO& chat)
{
    const auto loaded = chat.newestReceived();
    // Takes the newest received message when the last one has no positive id, for its num is
    // compared with the server's: 12 answered and 9 here make 3.
    const auto last = chat.messageID() > 0 || !loaded ? chat.messageVO() : loaded;
    return last ? qMax(0, Convert::toInt32(record["message"]["num"]) - last->num()) : 0;
}

int unreadIn(const QJsonObject& record, const News& news, const ReadUpTo& readBefore, const ChatVO& chat)
{
    const qint64 last = idOf(record["message"]);
    int count = readBefore.unreadIn(record);
    // After a reading, what had come here is read, so at most the unheard ones still count.
    if (news.isRead || OpenChat::isBeingRead(chat))
        count = qMin(count, unheardIn(record, chat));
    // The answer still counts what was taken back.
    if (count > 0 && news.removed.contains(last))
        --count;
    // Without a reading the answer has counted ids up to its last, so just later ones are added: 3
    // answered, last id 50, unread {49, 51} give 4. After a reading the cap above took out what
    // had come here, so both are added: with none unheard, 0 + 2.
    for (const qint64 id : news.unread)
        if (news.isRead || id > last)
            ++count;
    return count;
}
}

struct SinceAsked::Notes {
    QHash<QString, News> chats {};
    QHash<QString, ReadUpTo> readBefore {}; // what the server may not know yet
};

struct SinceAsked::UnderWay {
    static std::vector<std::weak_ptr<Notes>>& all()
    {
        static auto* all = new std::vector<std::weak_ptr<Notes>>;
        return *all;
    }

    template <class Change> static void tell(const QString& uid, const Change& change)
    {
        // chats[uid] makes the entry if there is none, and hasNews() looks for just that.
        for (const auto& each : all())
            if (const auto notes = each.lock())
                change(notes->chats[uid]);
    }
};

SinceAsked::SinceAsked()
    : m_notes(std::make_shared<Notes>())
{
    m_notes->readBefore = ChatReading::unconfirmed();
    // Ended requests are swept out here; tell() merely skips them.
    std::erase_if(UnderWay::all(), [](const auto& each) { return each.expired(); });
    UnderWay::all().push_back(m_notes);
}

bool SinceAsked::hasNews(const QString& uid) const
{
    return uid.isEmpty() ? !m_notes->chats.isEmpty() : m_notes->chats.contains(uid);
}

bool SinceAsked::isGone(const QString& uid) const { return m_notes->chats.value(uid).isGone; }

bool SinceAsked::isNew(const QString& uid) const
{
    const News news = m_notes->chats.value(uid);
    return news.isJoined || news.hasMessages;
}

bool SinceAsked::isChanged(const QString& uid) const { return m_notes->chats.value(uid).isChanged; }

bool SinceAsked::isRead(const QString& uid) const
{
    const auto chat = KnownChats::find(uid);
    return chat && chat->unreaded() == 0
        && (m_notes->chats.value(uid).isRead || m_notes->readBefore.contains(chat->uid()));
}

QJsonObject SinceAsked::corrected(QJsonObject record) const
{
    const QString uid = Convert::toText(record["uid"]);
    const auto chat = KnownChats::find(uid);
    if (!chat)
        return record;
    const News news = m_notes->chats.value(uid);
    if (news.isChanged)
        for (const QJsonObject known = chat->getRawData(); const char* field : changing)
            record[QLatin1String(field)] = known[QLatin1String(field)];
    // Before the message is replaced, because the count rests on the answered message's id and
    // num.
    record["unreaded"] = unreadIn(record, news, m_notes->readBefore.value(uid), *chat);
    if (const auto& last = chat->messageVO(); last && isRight(*last, record["message"], news))
        record["message"] = last->rawObject();
    else if (!last && news.removed.contains(idOf(record["message"])))
        record.remove("message");
    return record;
}

void SinceAsked::onJoined(const QString& uid)
{
    UnderWay::tell(uid, [](News& news) {
        news.isJoined = true;
        news.isGone = false;
    });
}

void SinceAsked::onLeft(const QString& uid)
{
    // Replaces the whole entry: an earlier joining or message must not make isNew() true for a
    // chat that was left.
    UnderWay::tell(uid, [](News& news) { news = {.isGone = true}; });
}

void SinceAsked::onChanged(const QString& uid)
{
    UnderWay::tell(uid, [](News& news) { news.isChanged = true; });
}

void SinceAsked::onMessage(const QString& uid)
{
    UnderWay::tell(uid, [](News& news) { news.hasMessages = true; });
}

void SinceAsked::onUnread(const QString& uid, double messageId)
{
    UnderWay::tell(uid, [id = Convert::toInt64(messageId)](News& news) { news.unread.insert(id); });
}

void SinceAsked::onRemoved(const QString& uid, double messageId)
{
    UnderWay::tell(uid, [id = Convert::toInt64(messageId)](News& news) {
        news.hasMessages = true;
        news.unread.remove(id);
        news.removed.insert(id);
    });
}

void SinceAsked::onRead(const QString& uid)
{
    UnderWay::tell(uid, [](News& news) {
        news.isRead = true;
        news.unread.clear();
    });
}
