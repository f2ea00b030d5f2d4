/*
 * Keeps one list of reading positions and merges later reports into it. The first report is stored
 * as it comes; afterwards a position only moves forward. The questions about others skip the
 * signed-in user's own entry.
 */
#include "vo/chat/ReadMarks.h"

#include "sys/auth/Auth.h"
#include "utils/Convert.h"
#include "utils/findFirst.h"

#include <algorithm>

namespace {
bool isOwn(const QJsonValue& entry) { return Convert::toText(entry["uid"]) == Auth::uid(); }
}

bool ReadMarks::addStat(const QJsonArray& stat)
{
    if (m_stat.isEmpty()) {
        m_stat = stat;
        return !stat.isEmpty();
    }
    bool readOn = false;
    for (const QJsonValue news : stat) {
        bool isKnown = false;
        for (auto i = m_stat.size(); i-- > 0;) {
            QJsonObject entry = m_stat[i].toObject();
            if (entry["uid"] != news["uid"])
                continue;
            isKnown = true;
            // With 40 stored, 42 replaces it and counts as reading on, while 38 is ignored, so a
            // late report can't take a mark back.
            const double lastID = Convert::toNumber(news["lastID"]);
            if (lastID > 0 && !(lastID <= Convert::toNumber(entry["lastID"]))) { // also when it had none
                entry["lastID"] = news["lastID"];
                m_stat[i] = entry;
                readOn = true;
            }
        }
        // A member who was not in the list is added, but this alone does not make the result true.
        if (!isKnown)
            m_stat.append(news);
    }
    return readOn;
}

bool ReadMarks::isReadByOthers(double messageId) const
{
    // One member who is behind is enough for false. A position that is NaN is not smaller than the
    // id and so does not hold it back, and an empty list gives true.
    return std::all_of(m_stat.begin(), m_stat.end(),
        [&](const QJsonValue& entry) { return isOwn(entry) || !(Convert::toNumber(entry["lastID"]) < messageId); });
}

QJsonObject ReadMarks::readingOfOther() const
{
    return findFirst(m_stat, [&](const QJsonValue& entry) { return !isOwn(entry); }).toObject();
}

double ReadMarks::getLastReadMessageId() const
{
    const QJsonObject reading = readingOfOther();
    return reading.isEmpty() ? 0 : Convert::toNumber(reading["lastID"]);
}

double ReadMarks::getLastSentMessageId() const
{
    const QJsonObject reading = readingOfOther();
    return reading.isEmpty() ? 0 : Convert::toNumber(reading["dlvID"]);
}
