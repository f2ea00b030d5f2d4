#pragma once

#include <QJsonArray>
#include <QJsonObject>

// How far each member of a chat has read, as ChatVO offers it: {uid, lastID, dlvID}.
class ReadMarks {
public:
    const QJsonArray& stat() const { return m_stat; }
    bool addStat(const QJsonArray& stat); // true when somebody read on
    // By the first member who is not the signed-in user; 0 when it is not known.
    double getLastReadMessageId() const;
    double getLastSentMessageId() const;

protected:
    bool isReadByOthers(double messageId) const;

private:
    QJsonObject readingOfOther() const;

    QJsonArray m_stat {};
};
