#pragma once

#include "platform/Callback.h"
#include "sys/chatManager/SinceAsked.h"

class ChatVO;
class QuestionVO;
struct PHPRespond;

// The book of chats: one record for each, by its uid. Lists hold their order only.
class KnownChats {
public:
    using Chat = std::shared_ptr<ChatVO>;

    static Chat find(const QString& uid);
    // Asks the server for a chat, which does not count as reading it. A question that gets lost is asked again as long
    // as the socket stands. No answer comes once the session has ended.
    static void ask(const QString& uid, const Answer<PHPRespond, SinceAsked>& reply);
    static void renew(const QString& uid); // asks, and tells everybody
    // What the server tells of a chat: fills the known record or makes one, and sees to it that its list has
    // it. Null when the object is no chat, when the user has left it since, and for a failure.
    static Chat take(const QJsonObject& record, const SinceAsked& since);
    static Chat take(const PHPRespond& respond, const SinceAsked& since);
    static Chat fill(const QJsonObject& record, const SinceAsked& since); // the same for a list that takes it in itself
    // When something last happened in the chat of a record, in milliseconds; 0 when it does not say.
    static qint64 timeOf(const QJsonValue& record);

    // What its chat is about; null for other chats and while it is not loaded.
    static std::shared_ptr<QuestionVO> questionOf(const ChatVO& chat);

    // The record of this chat from now on, unless there is one already. Gives the one that counts.
    static Chat remember(const Chat& chat);
    static Chat remember(const QJsonObject& record);
    // The server knows the chat by another uid. Two records become one: the open one, if one of them is, with the
    // other's last words and PIN. Gives it.
    static Chat rename(const Chat& chat, const QString& newUID);
    // The user is in it no longer: takes it out of its list, tells everybody, closes it if it is open and disposes it.
    static void end(const QString& uid);
    static bool isGone(const PHPRespond& respond); // the server refuses because the user is not in the chat
    static void endIfGone(const QString& uid); // that may be so: the server is asked
};
