#pragma once

#include <QHash>
#include <QJsonArray>

#include <memory>

class ChatVO;

// Up to where the user has read a chat.
struct ReadUpTo {
    qint64 time = -1; // of the last message then
    int num = 0; // of the last one that the server had numbered
    int written = 0; // own ones since, while he had the chat before him

    // Nothing of the chat's record is newer, but for his own words.
    bool isAllOf(const QJsonObject& record) const;
    int unreadIn(const QJsonObject& record) const; // what is left of its count
};

// Which messages are read, by the user and by the others. A chat is read when its user had all of it before him; that
// he wrote the last message says nothing, since it may have left long after he did.
class ChatReading {
public:
    using Chat = std::shared_ptr<ChatVO>;

    static void init();

    static double newestIn(const ChatVO& chat); // the id of the last message that it is known to have
    // All that is unread in the open chat stands in its list, so that whoever has it before him has read it.
    static bool showsAll(const Chat& chat);
    // Its list has grown, or the server has said that it is whole: what the user sees by now he has read.
    static void onShown(const Chat& chat);
    static void dismiss(const Chat& chat); // the user throws it away unseen
    // The last message is another one now.
    static void setLast(const Chat& chat, const QJsonObject& message, bool counts = false);
    // The user may have read it on his other phone, which only the server knows.
    static void askUnlessRead(const Chat& chat);
    static QHash<QString, ReadUpTo> unconfirmed(); // what the user has read though the server may not know, by chat
    static void onStatistics(const Chat& chat, const QJsonArray& statistics);
    static void onMessage(const Chat& chat, double id); // who is present reads it at once
    static void onVisitors(const Chat& chat); // they see what was there before them
};
