#pragma once

#include <QJsonArray>

#include <memory>

class ChatVO;

// Which messages are read, by the user and by the others, and who is in the open chat now.
class ChatReading {
public:
    using Chat = std::shared_ptr<ChatVO>;

    static void init();
    static void clear();

    static void markRead(const Chat& chat); // the user looks at it
    // The user has read what was written by then (milliseconds), though the server may not know.
    static bool isRead(const QString& chatUID, qint64 time);
    static void onStatistics(const Chat& chat, const QJsonArray& statistics);
    static void onMessage(const Chat& chat, double id); // who is present reads it at once
};
