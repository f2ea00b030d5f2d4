#pragma once

#include <QJsonObject>
#include <QString>

#include <memory>

class ChatVO;

// One record for each chat, whichever list holds it.
class KnownChats {
public:
    using Chat = std::shared_ptr<ChatVO>;

    static Chat find(const QString& uid);
    // What the server tells of a chat: fills the known record or makes one, and sees to it that its list has
    // it. Null when the object is no chat.
    static Chat take(const QJsonObject& record);
    // Fills a known chat, but keeps what is newer here than the record can know of.
    static void refill(const Chat& chat, QJsonObject record);

    // Keeps one that no list holds, among the last few of them.
    static void remember(const Chat& chat);
    // Closes it if it is open and takes it out of its list.
    static void drop(const QString& uid);
    static void clear();
};
