#pragma once

#include "vo/chat/ChannelData.h"
#include "vo/chat/ChatKeys.h"
#include "vo/chat/ChatSettingsRemote.h"
#include "vo/chat/ReadMarks.h"
#include "vo/users/ChatUserVO.h"

#include <QDateTime>
#include <QHash>
#include <QJsonArray>

#include <optional>
#include <vector>

class ChatMessageVO;
class QuestionVO;

// One chat: its members, its last message, the loaded page of messages, its keys and what lists show of it.
//
// Filled from the server's object or from its own stored form, and filled again whenever a newer one comes. The
// loaded messages run from old to new; the app's own rows (the greeting of a company, the parts of a question)
// stay in front: see ChatVOMessages.cpp.
class ChatVO : public Object, public ChatKeys, public ReadMarks {
public:
    static constexpr const char* LOCAL_CHAT_FLAG = "#LOCAL_";
    using Users = std::vector<std::shared_ptr<ChatUserVO>>;
    using Messages = std::vector<std::shared_ptr<ChatMessageVO>>;

    explicit ChatVO(const QJsonObject& data = {});
    void setData(const QJsonObject& data);
    // Takes what a part of the server's object says, and the members if it has them; true when something else changed.
    bool update(const QJsonObject& data);
    // The stored form. Holds the chat's key, as the text of the last update() does: not for logs.
    QJsonObject getRawData() const;
    QString toString() const;
    void dispose();
    bool isDisposed() const { return m_isDisposed; }

    const QString& uid() const { return m_uid; }
    void setUid(const QString& uid) { m_uid = uid; }
    bool isLocal() const { return isLocal(m_uid); } // unknown to the server
    static bool isLocal(const QString& uid) { return uid.contains(QLatin1String(LOCAL_CHAT_FLAG)); }
    const QString& type() const { return m_type; } // a ChatRoomType
    void setType(const QString& type) { m_type = type; }
    qint32 pid() const { return m_pid; } // the entry point of a company's chat; -1 = none
    void setEPID(qint32 id) { m_pid = id; }
    const QString& complainStatus() const { return m_complaint; }
    void setStoped(bool stopped = true) { m_complaint = stopped ? "stop" : ""; }
    bool getPushAllowed() const { return m_pushAllowed; }
    void setPushAllowed(bool allowed) { m_pushAllowed = allowed; }
    ChatSettingsRemote settings {};
    std::optional<ChannelData> channelData {}; // channels only

    // Title and picture. Lists keep a shortened title, or one for each width.
    const QString& title() const { return m_title; }
    void setTitle(const QString& title); // somebody has named the chat
    bool updateTitle(); // after a change of the members, after whom nameless chats are called; true when it changed
    QString truncatedTitle {};
    QString getTruncatedTitle(int width) const { return m_truncatedTitles.value(width); }
    void setTruncatedTitle(const QString& text, int width) { m_truncatedTitles.insert(width, text); }
    QString avatar() const;
    void setAvatar(const QString& avatar) { m_avatar = avatar; }
    QString avatarURL() const; // in the size of lists

    // Times
    double accessed() const { return m_accessed; } // Unix seconds
    void setAccessed(double seconds) { m_accessed = seconds; }
    void setCreated(qint64 milliseconds) { m_created = milliseconds; }
    qint64 getTime() const; // of the last message, else of the chat's making: lists go by it
    QDateTime getDate() const; // its day
    QDateTime getPrecenceDate() const;

    // Keys: see ChatKeys
    void setPin(const QString& pin);

    // Members, the signed-in user included. Who changes the list calls updateTitle().
    Users& users() { return m_users; }
    const Users& users() const { return m_users; }
    std::shared_ptr<ChatUserVO> getUser(const QString& uid) const;
    void addUser(const std::shared_ptr<ChatUserVO>& user);
    void removeUser(const QString& uid); // ordinary members of a channel stay, a moderator becomes one
    const QString& ownerUID() const { return m_ownerUID; }
    void setOwnerUID(const QString& uid) { m_ownerUID = uid; }
    bool isOwner(const QString& uid) const { return !uid.isEmpty() && uid == m_ownerUID; }
    bool isModerator(const QString& uid) const;
    bool isBetweenTwo() const; // a private chat, or one about a question
    std::shared_ptr<ChatUserVO> partner() const; // the first member who is not the signed-in user; null without any
    bool isNotebook() const; // with the user's own notes
    // The name to show for a member: those who write in secret keep theirs. Null for who is none.
    QString nameOf(const QString& uid) const;

    // Loaded messages. Pages are given as the server sends them, newest first.
    Messages& messages() { return m_messages; }
    const Messages& messages() const { return m_messages; }
    // Older ones stay if the page joins them. False: it is loaded already.
    bool setMessages(const QJsonArray& page);
    bool isJoinedBy(const QJsonArray& page) const; // nothing is missing between it and what is loaded above
    void addMessages(const QJsonArray& olderPage);
    void disposeMessages();
    void disposeMessagesWithoutID(); // the app's own rows
    std::shared_ptr<ChatMessageVO> getMessageById(double id) const;
    // Gives the loaded message that the object changed, or null. With `mid`, only a copy that awaited its
    // confirmation.
    std::shared_ptr<ChatMessageVO> updateMessage(const QJsonObject& data, bool mid = false);
    bool deleteMessage(double id);
    // The very first message is loaded: ChatManager::loadChatHistorycalMessages() does nothing then.
    bool isHistoryLoaded() const;
    std::shared_ptr<ChatMessageVO> oldestReceived() const; // of the loaded ones; null without any
    std::shared_ptr<ChatMessageVO> newestReceived() const; // the same
    QString lastMessagesHash {}; // null: a list of the messages is to be built anew
    QString getUserAvatar(const QString& uid); // beside his messages; null when unknown

    // Last message
    void setNewUreadedMessage(const QJsonObject& data, bool incUnreadCount);
    qint32 unreaded() const { return m_unreaded; }
    void resetUnreaded() { m_unreaded = 0; }
    const std::shared_ptr<ChatMessageVO>& messageVO() const { return m_messageVO; }
    QString message(); // the line for lists
    double messageID() const; // 0 without one
    QString messageStatus() const;
    QString messageWriterUID() const;
    int wasSmile() const;
    void setWasSmile(int value);

    // Reading: see ReadMarks
    QString getMsgStatusCode(double id) const; // a status of ChatMessageVO; null in channels

    QString draft {}; // half-written, while the chat is not on the screen

    // Questions
    const QString& questionID() const { return m_questionID; }
    std::shared_ptr<QuestionVO> getQuestion() const { return m_question.lock(); }
    bool isPublicQuestion() const; // a channel without a title of its own: it is called after the asker
    QString nameOfAsker() const;
    bool setQuestion(const std::shared_ptr<QuestionVO>& question); // true when its rows were built
    bool queStatus() const { return m_queStatus; } // the answer was rejected
    void setQuestionStatus() { m_queStatus = true; }
    bool hasAnswer() const { return m_hasAnswer; } // the server has confirmed a message in it, perhaps removed since
    void addQuestionData(const QJsonObject& message) { m_questionMessage = message; }
    QString getQuestionUserUID() const; // "" without its message
    const std::shared_ptr<ChatMessageVO>& getEuroActionMessageVO() const { return m_questionInfoRow; }

private:
    void setUsers(const QJsonArray& members, const Users& known);
    std::shared_ptr<ChatUserVO> makeUser(const QJsonObject& member);
    void showTitle(const QString& title);
    QString titleFrom(const QJsonObject& data);
    QString storedTitle() const;
    QString titleOfPartner() const;
    QString titleOfMembers() const;
    bool isMe(const QString& uid) const;

    void setLastMessage(const QJsonObject& data);
    QJsonObject greeting() const;
    QString companyAvatar() const;
    void fill(ChatMessageVO& message, const QJsonObject& data);
    std::shared_ptr<ChatMessageVO> makeMessage(const QJsonObject& data);
    Messages::const_iterator firstReceived() const; // behind the app's own rows
    void addQuestionRows();
    void hideAsker();

    QString m_uid {};
    QString m_type {};
    QString m_title = "Damaged chat";
    QHash<int, QString> m_truncatedTitles {};
    bool m_wasGroupTitle = false;
    QString m_avatar {};
    qint64 m_created = 0;
    double m_accessed = 0;
    qint32 m_unreaded = 0;
    qint32 m_pid = -1;
    bool m_pushAllowed = true;
    QString m_complaint {};
    QJsonObject m_lastUpdate {};
    bool m_isDisposed = false;

    Users m_users {};
    bool m_usersKnown = false;
    QString m_ownerUID {};

    Messages m_messages {};
    std::shared_ptr<ChatMessageVO> m_messageVO {};
    QHash<QString, QString> m_avatars {}; // by uid

    QString m_questionID = "";
    std::weak_ptr<QuestionVO> m_question {};
    QJsonObject m_questionMessage {};
    std::shared_ptr<ChatMessageVO> m_questionInfoRow {};
    bool m_queStatus = false;
    bool m_hasAnswer = false;
};
