#pragma once

#include "sys/chatManager/SinceAsked.h"

#include <QJsonArray>

#include <functional>
#include <vector>

// A list of chats that is kept equal to the server's.
class SyncedChats {
public:
    using Chat = std::shared_ptr<ChatVO>;
    using Chats = std::vector<Chat>;

    Chats& all() { return m_all; }
    const Chats& all() const { return m_all; }
    Chat find(const QString& uid) const;
    bool add(const Chat& chat); // false when it is there already
    Chat remove(const QString& uid); // null when it is not there
    void clear();

    void take(const QJsonObject& record, const SinceAsked& since); // of the answer
    // Of a list that the device holds: fills nothing that is known.
    void restore(const QJsonObject& record, const SinceAsked& since = {});
    // Ends those that the answer lacks, but for the open chat and those of which it says nothing.
    void endMissing(
        const QJsonArray& answer, const SinceAsked& since, const std::function<bool(const ChatVO&)>& isBeyond);

private:
    Chats m_all {};
};
