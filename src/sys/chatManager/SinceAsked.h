#pragma once

#include <QJsonObject>
#include <QString>

#include <memory>

// What has happened to the chats since the server was asked: messages, readings, joining, leaving. The answer may have
// been put together before that. Each request for chats takes one along, and so does the one for contacts:
//
//     PHP::chat_get([since = SinceAsked()](const PHPRespond& respond) { KnownChats::take(respond, since); }, uid);
class SinceAsked {
public:
    SinceAsked(); // it begins now
    // Of the chat, or of any. What has changed here may have changed back there, and "unchanged" would hide it.
    bool hasNews(const QString& uid = {}) const;
    bool isGone(const QString& uid) const;
    bool isNew(const QString& uid) const; // the answer may lack it
    bool isChanged(const QString& uid) const; // see onChanged()
    bool isRead(const QString& uid) const; // all of it, though the answer may say otherwise
    QJsonObject corrected(QJsonObject record) const; // the answer's record, as things stand now

    // Whoever changes something here tells all requests that are on their way.
    static void onJoined(const QString& uid);
    static void onLeft(const QString& uid);
    static void onChanged(const QString& uid); // its name, picture, members or settings
    static void onMessage(const QString& uid); // the last one is another now, or reads differently
    static void onUnread(const QString& uid, double messageId); // it counts
    static void onRemoved(const QString& uid, double messageId);
    static void onRead(const QString& uid); // all of it

private:
    struct Notes;
    struct UnderWay;
    std::shared_ptr<Notes> m_notes;
};
