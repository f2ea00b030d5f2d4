#pragma once

#include <QString>

#include <memory>

class ChatVO;

// Private chats begun without a connection. Their messages wait on the device until the server has made the
// chat.
class OfflineChats {
public:
    static void init();
    static std::shared_ptr<ChatVO> make(const QString& partnerUID);
    // What the chat is called now: who sends something into it may have known it before, perhaps in the last run.
    static QString uidNow(const QString& uid);
};
