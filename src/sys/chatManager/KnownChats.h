#pragma once

#include "platform/Callback.h"
#include "sys/chatManager/SinceAsked.h"

class QuestionVO;
struct PHPRespond;

// One record for each chat, whichever list holds it.
class KnownChats {
public:
    using Chat = std::shared_ptr<ChatVO>;

    static Chat find(const QString& uid);
    // Asks the server for a chat, which does not count as reading it. A question that gets lost is asked again as long
    // as the socket stands. No answer comes once the session has ended.
    static void ask(const QString& uid, const Answer<PHPRespond, SinceAsked>& reply);
    // What the server tells of a chat: fills the known record or makes one, and sees to it that its list has
    // it. Null when the object is no chat, when the user has left it since, and for a failure.
    static Chat take(const QJsonObject& record, const SinceAsked& since);
    static Chat take(const PHPRespond& respond, const SinceAsked& since);
    static Chat fill(const QJsonObject& record, const SinceAsked& since); // the same for a list that takes it in itself
    // When something last happened in the chat of a record, in milliseconds; 0 when it does not say.
    static qint64 timeOf(const QJsonValue& record);
    static void refill(const Chat& chat, const QJsonObject& answered, const SinceAsked& since);

    // What its chat is about; null for other chats and while it is not loaded.
    static std::shared_ptr<QuestionVO> questionOf(const ChatVO& chat);

    // Keeps one that no list holds, among the last few of them.
    static void remember(const Chat& chat);
    // The user is in it no longer: takes it out of its list, tells everybody, closes it if it is open and disposes it.
    static void end(const Chat& chat);
    static void clear();
};
