#pragma once

#include <QJsonArray>
#include <QJsonObject>
#include <QSet>
#include <QString>

#include <functional>
#include <memory>
#include <vector>

class ChatVO;

// A list of chats that is kept equal to the server's. What happens to it while the server is being asked, the answer
// does not know yet: that holds.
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

    // A message has come since the server was asked.
    void onMessage(const QString& uid) { m_news.insert(uid); }
    bool hasNews(const QString& uid) const { return m_news.contains(uid); }

    void onAsking();
    void take(const QJsonObject& record); // of the answer
    void restore(const QJsonObject& record); // of the list that the device holds: fills nothing that is known
    // Takes out what the answer lacks, but for the open chat and those of which it says nothing.
    void removeMissing(const QJsonArray& answer, const std::function<bool(const ChatVO&)>& isBeyond);

private:
    Chats m_all {};
    // Since the server was asked
    QSet<QString> m_joined {};
    QSet<QString> m_left {};
    QSet<QString> m_news {};
};
