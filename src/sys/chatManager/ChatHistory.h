#pragma once

#include <QJsonObject>
#include <QString>

#include <memory>

class ChatVO;

// Loads the open chat's messages: from the device first, then from the server.
class ChatHistory {
public:
    static void load(const std::shared_ptr<ChatVO>& chat);
    static void stop();
    // The server has said what is newest in the open chat, and the list has it.
    static bool isWhole(const ChatVO& chat);

    // What happens to stored messages while a page is being read. `onNews`: one more, as a record.
    static void onNews(const QString& chatUID, const QJsonObject& message);
    static void onChange(const QString& chatUID);
};
