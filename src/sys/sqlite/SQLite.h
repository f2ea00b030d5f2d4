#pragma once

#include "platform/Callback.h"
#include "sys/signals/Signal.h"
#include "sys/sqlite/SQLRespond.h"

#include <QJsonObject>
#include <QJsonValue>

// The messages of every chat that was opened, and the own ones that the server has not confirmed yet. Those
// have a negative id, minus the client time of sending; a text that begins with "|" exists on this device
// only.
//
// Statements run one at a time in the order asked for. While the database is not ready they are dropped
// unanswered: look at isReady() or wait for S_READY.
class SQLite {
public:
    using Reply = Answer<SQLRespond>;
    // Comes once for each statement; null = nothing (more) to write.
    using PageReply = Callback<const SQLRespond*>;

    static void init();
    static bool isReady();
    // Closes the database and deletes its file.
    static void clear();

    static inline constinit Signal<> S_READY {"SIGNAL SQLite -> S_READY"};
    static inline constinit Signal<> S_CLEARED {"SIGNAL SQLite -> S_CLEARED"};

    // Records as the server sends them.
    static void call_makeMessage(Reply reply, const QJsonObject& message);
    static void call_makeMessages(const PageReply& reply, const QJsonValue& messages);

    // Newest first, in the form of server messages. -1 = from the newest one on, else what is older than that
    // id.
    static void call_getMessages(
        Reply reply, const QString& chatUid, qint64 messageFromID = -1, int messagesCount = 100);

    static void call_removeMessage(Reply reply, qint64 id);
    static void call_updateMessage(Reply reply, qint64 id, const QString& text);
    static void updateReaction(const QJsonObject& message);
    // Each {id, chat_uid, text}.
    static void call_updateMessages_chatUid_text(Reply reply, const QJsonArray& messages);
    static void updateChatUidInMessages(Reply reply, const QString& oldChatUid, const QString& newChatUid);
    // Keeps the newest ones.
    static void call_limitMessagesInChat(Reply reply, const QString& chatUid, int messagesCount = 100);

    // Sends what the server never confirmed, each chat's messages together.
    static void sendPendingMessages();
    static void resendMessage(qint64 id);

    // Between this message and those stored before it some are missing; 0 = nothing is. call_getRun() gives the newest
    // rows as far back as that.
    static void saveStartOfRun(const QString& chatUid, qint64 id);
    // The same, if the stored message before this one is not the one that it follows.
    static void beginRunAfterGap(const QJsonObject& message);
    static void call_getRun(Reply reply, const QString& chatUid, int messagesCount = 100);

    // Entries of the list of chats, as their callers write them: {chat_uid, data}.
    static void call_saveChatItem(const QString& chatUid, const QString& data);
    static void call_getLatest(Reply reply);
};
