#pragma once

#include "sys/chatManager/SinceAsked.h"

#include <QJsonArray>
#include <QStringList>

#include <functional>
#include <vector>

class ChatVO;

// A list of chats that is kept equal to the server's. It holds their order; their records are those of KnownChats.
class SyncedChats {
public:
    using Chat = std::shared_ptr<ChatVO>;
    using Chats = std::vector<Chat>;

    Chats all() const;
    bool isEmpty() const { return m_uids.isEmpty(); }
    Chat find(const QString& uid) const;
    bool add(const Chat& chat); // at the end; false when it is there already
    bool remove(const QString& uid); // false when it is not there
    void rename(const QString& uid, const QString& newUID); // two of them may become one
    void sort(); // by last activity, newest first
    // To the front, unless it was heard of late: then others are newer. False when it stays.
    bool moveUp(const QString& uid);
    // Chats without a title are called after their members. False when all keep their names.
    bool updateTitles();

    void take(const QJsonObject& record, const SinceAsked& since); // of the answer
    // Of a list that the device holds: fills nothing that is known.
    void restore(const QJsonObject& record, const SinceAsked& since = {});
    // A page of PHP::chat_getLatest may lack it though it has not ended: it is older than a full one names, or goes by
    // a message that the server does not have yet.
    static bool isBeyond(const QJsonArray& page, const ChatVO& chat);
    // Ends those that the answer lacks, but for those of which it says nothing. For the open chat the server is asked.
    void endMissing(
        const QJsonArray& answer, const SinceAsked& since, const std::function<bool(const ChatVO&)>& isBeyond);

private:
    QStringList m_uids {};
};
