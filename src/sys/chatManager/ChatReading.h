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
    static void onStatistics(const Chat& chat, const QJsonArray& statistics);
    static void onMessage(const Chat& chat, double id); // who is present reads it at once
};
