#pragma once

#include <QHash>
#include <QJsonArray>

#include <memory>

class ChatVO;

// Which messages are read, by the user and by the others.
class ChatReading {
public:
    using Chat = std::shared_ptr<ChatVO>;

    static void init();

    static double newestIn(const ChatVO& chat); // the id of the last message that it is known to have
    static void markRead(const Chat& chat); // the user looks at it
    static void onPage(const Chat& chat); // it may have brought news into the chat on screen
    // What the user has read though the server may not know: by chat, the time of the last message then.
    static QHash<QString, qint64> unconfirmed();
    static void onStatistics(const Chat& chat, const QJsonArray& statistics);
    static void onMessage(const Chat& chat, double id); // who is present reads it at once
    static void onVisitors(const Chat& chat); // they see what was there before them
};
