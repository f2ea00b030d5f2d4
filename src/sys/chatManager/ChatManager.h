#pragma once

#include "data/UserBanData.h"
#include "sys/signals/Signal.h"
#include "vo/chat/ChatSettingsModel.h"

#include <QString>
#include <QStringList>

#include <memory>
#include <vector>

class ChatMessageInvoiceData;
class ChatMessageVO;
class ChatUserVO;
class ChatVO;
class LocalSoundFileData;

// The chats of the signed-in user: lists them, opens one at a time, loads, sends, receives and keeps their
// messages.
//
//     ChatManager::S_MESSAGES.add(bind<&ChatScreen::onMessagesLoaded>(this));
//     ChatManager::openChatByUID(uid);
//     ChatManager::sendMessage(text);
//
// A chat has one record, whoever holds it. What changes is asked of the server and shows when its answer
// comes, but a like at once.
class ChatManager {
public:
    using Chat = std::shared_ptr<ChatVO>;
    using Chats = std::vector<Chat>;
    using Message = std::shared_ptr<ChatMessageVO>;

    static void init();

    // Looking up. Null for who is not known; the server is not asked.
    static Chat getCurrentChat(); // the open one
    static Chat getChatByUID(const QString& uid);
    static Chat getChatByQuestionUID(const QString& questionUID);
    static Chat getChatWithUsersList(const QStringList& uids); // the private chat with a single user
    // The user asks in this question chat without his name.
    static bool isAnon(const QString& chatUID);

    // The list: private, group and company chats, newest first. See LatestChats.cpp, ChatListFilter.cpp.
    static void getChats(); // ends in S_LATEST
    static Chats allChats();
    static bool isListHeld(); // stored or from the server
    // By chat types, joined by ",", or "all". With rows for what the user has no chat with yet.
    static Chats getLatestChatsAndDatesFilter(const QString& types);
    static bool latestsResponded(); // the server's list has come in this session
    static void setFirstChatsCount(double count); // of a first page; what is not above 0 changes nothing
    static int getFirstChatsCount();

    static inline constinit Signal<> S_LATEST {"ChatManager.S_LATEST"};
    static inline constinit Signal<> S_LATEST_OVERRIDE {
        "ChatManager.S_LATEST_OVERRIDE"}; // a chat went to the top: a new day
    static inline constinit Signal<> S_LATEST_REPOSITION {"ChatManager.S_LATEST_REPOSITION"}; // ... on the same day
    static inline constinit Signal<> S_SERVER_DATA_LOAD_START {"ChatManager.S_SERVER_DATA_LOAD_START"};
    static inline constinit Signal<> S_SERVER_DATA_LOAD_END {"ChatManager.S_SERVER_DATA_LOAD_END"};
    static inline constinit Signal<Chat> S_CHAT_UPDATED {"ChatManager.S_CHAT_UPDATED"};
    static inline constinit Signal<Chat> S_CHAT_UNREADED_UPDATED {"ChatManager.S_CHAT_UNREADED_UPDATED"};
    // The user is in this chat no longer: he left, was removed, or it was closed. The record is whole until all have
    // heard of it. Not raised by a logout.
    static inline constinit Signal<Chat> S_CHAT_ENDED {"ChatManager.S_CHAT_ENDED"};

    // Opening: S_CHAT_OPENED, then S_MESSAGES as often as there is more to show. See OpenChat.cpp.
    static void openChatByVO(const Chat& chat);
    static void openChatByUID(const QString& uid);
    // The chat with exactly these users. `createOnly`: it is not opened, S_CHAT_READY brings it.
    static void openChatByUserUIDs(const QStringList& uids, bool createOnly = false);
    static void openChatByPID(int entryPoint);
    static void openChatByOrbifynID(quint32 id);
    static void openChatByQuestionUID(const QString& questionUID);
    static void activateChat(); // loads the open chat's messages again
    static void closeChat();
    // Tells the others that the user left the open chat, or any, or is back; the chat stays open.
    static void onExitChat();
    static void chatEnter(const QString& chatUID);
    static void chatExit(const QString& chatUID);
    static bool areMessagesMissing(); // this phone has none of the open chat, and the server can't be reached
    // A stranger wrote first: the messages wait until he is a contact or gets an answer.
    static bool currentChatApproveStatus();

    // The words to show, "" for none, or an ActionType that closes the chat screen.
    static inline constinit Signal<QString> S_ERROR_CANT_OPEN_CHAT {"ChatManager.S_ERROR_CANT_OPEN_CHAT"};
    static inline constinit Signal<> S_CHAT_OPENED {"ChatManager.S_CHAT_OPENED"};
    static inline constinit Signal<Chat> S_CHAT_READY {"ChatManager.S_CHAT_READY"};

    // Messages of the open chat: see ChatHistory.cpp, and IncomingMessages.cpp for what arrives.
    static void loadChatHistorycalMessages(); // ends in S_HISTORICAL_MESSAGES
    static void setFirstMsgsCount(double count);
    static int getFirstMsgsCount();

    static inline constinit Signal<> S_MESSAGES {"ChatManager.S_MESSAGES"};
    static inline constinit Signal<> S_HISTORICAL_MESSAGES {"ChatManager.S_HISTORICAL_MESSAGES"};
    static inline constinit Signal<> S_MESSAGES_LOADING_FROM_PHP {"ChatManager.S_MESSAGES_LOADING_FROM_PHP"};
    static inline constinit Signal<> S_REMOTE_MESSAGES_STOP_LOADING {"ChatManager.S_REMOTE_MESSAGES_STOP_LOADING"};
    static inline constinit Signal<Message> S_MESSAGE {"ChatManager.S_MESSAGE"}; // a new one, already the last
    static inline constinit Signal<Message> S_MESSAGE_UPDATED {"ChatManager.S_MESSAGE_UPDATED"};

    // Sending. Every message goes into its own chat, with that chat's key and PIN, whichever chat is open. See
    // OutgoingMessages.cpp, and Attachments.cpp for what follows an upload.
    enum class Sending {
        Left,
        Waits, // on this device; it leaves by itself
        Refused, // nothing is kept: the text is the caller's again
    };
    struct Outgoing {
        QString chatUID {}; // empty = the open chat
        QString mark {}; // in front of the cipher: TextMark::INVOICE for what others may change
        QString onlyFor {}; // the one member who gets it
        QString senderId {}; // comes back with WSClient::S_MESSAGE_SENT_ADDITIONAL
        bool doNotSend = false; // for this device only
        qint64 mid = 0; // of a new message that may have been sent by an earlier run: the server takes it once
        qint64 messageId = -1; // the `mid` of a message that this device has already
        Answer<> notSent {}; // refused: within the call, or later if it had to wait
    };
    static Sending sendMessage(const QString& text); // into the open chat
    static Sending sendMessage(const QString& text, const Outgoing& outgoing);
    static Sending sendTetATetMessage(
        const QString& text, const QString& chatUID, const QString& userUID); // one member gets it
    // Into a chat that the engine may not know; without a copy here, and lost while there is no connection.
    static bool sendMessageToOtherChat(
        const QString& text, const QString& chatUID, const QString& key, bool anonymous, qint64 mid = 0);
    static void resendMessage(const Message& message);

    // Changing what the server has, also in its own chat. False: the change has not left.
    struct Change {
        double messageId = 0;
        QString chatUID {};
        // Also in later runs, until the server says that it is done. It shows at once.
        bool untilItLeft = false;
    };
    static bool isChanging(double messageId); // such a change is under way
    static bool updateMessage(const QString& text, const Change& change);
    static bool updateInvoce(const QString& text, const Change& change);
    static bool updatePuzzle(const QString& text, const Change& change);
    static void removeMessage(const Message& message);
    static void addMessageReaction(const Message& message, const QString& userUID, const QString& reaction);
    static void removeMessageReaction(const Message& message, const QString& userUID, const QString& reaction);
    // Enciphered for the open chat; null without one or without its key.
    static QString cryptTXT(const QString& text);

    // Null = the open chat. See VoiceNotes.cpp.
    static void sendVoice(const std::shared_ptr<LocalSoundFileData>& file, const Chat& chat = {});
    static Sending sendInvoiceByData(
        const std::shared_ptr<ChatMessageInvoiceData>& invoice, const QString& chatUID = {}); // empty = the open one

    // People: see ChatMembers.cpp, and ChatPresence.cpp for who is present.
    static std::vector<std::shared_ptr<ChatUserVO>> getOnlineUsers(const QString& chatUID); // present in the open chat
    static int getOnlineUsersNum(const QString& chatUID); // with the signed-in user
    static void callToChatUser();
    static void addUsersToChat(const QString& chatUID, const QStringList& uids, const QString& requestId);
    static void removeUser(const QString& chatUID, const QString& userUID = {}); // null = the user himself leaves

    struct Writing {
        QString userUID {};
        QString userName {};
        QString chatUID {};
    };
    struct UserAdded {
        bool success = false;
        QString requestId {};
        bool newChat = false; // the server has made a group of it
        QString chatUID {}; // of the new chat
    };
    struct UserRemoved {
        bool success = false;
        QString chatUID {};
        QString userUID {};
    };
    static inline constinit Signal<Chat> S_CHAT_STAT_CHANGED {"ChatManager.S_CHAT_STAT_CHANGED"}; // others read on
    static inline constinit Signal<Writing> S_USER_WRITING {"ChatManager.S_USER_WRITING"};
    static inline constinit Signal<UserAdded> S_USER_ADDED_TO_CHAT {"ChatManager.S_USER_ADDED_TO_CHAT"};
    static inline constinit Signal<UserRemoved> S_USER_REMOVED_FROM_CHAT {"ChatManager.S_USER_REMOVED_FROM_CHAT"};
    static inline constinit Signal<QString> S_CHAT_USERS_CHANGED {"ChatManager.S_CHAT_USERS_CHANGED"}; // chat uid
    static inline constinit Signal<QString, std::shared_ptr<UserBanData>> S_BANNED_IN_CHAT {
        "ChatManager.S_BANNED_IN_CHAT"};
    static inline constinit Signal<QString> S_UNBANNED_IN_CHAT {"ChatManager.S_UNBANNED_IN_CHAT"};

    // PINs. A null chat is the open one. See ChatPins.cpp.
    static void addPin(const QString& pin, Chat chat = nullptr);
    static void removePin(Chat chat = nullptr);
    static inline constinit Signal<bool> S_PIN {"ChatManager.S_PIN"}; // set, or removed

    // Settings: see ChatSettings.cpp.
    using SettingsReply = Answer<std::shared_ptr<ChatSettingsModel>>;
    static void getChatSettingsModel(const QString& chatUID, const SettingsReply& reply); // within the call, if known
    static void setBackgroundImage(const QString& chatUID, const QString& backgroundId);
    static void changeChatTitle(const QString& chatUID, const QString& title, const QString& key);
    static void changeChatAvatar(const QString& chatUID, const QString& image);
    static bool changeChatPushNotificationsStatus(const QString& chatUID, bool on); // false: the wish did not leave

    struct Background {
        QString chatUID {};
        QString id {};
    };
    static inline constinit Signal<bool, QString> S_TITLE_CHANGE {"ChatManager.S_TITLE_CHANGE"}; // success, chat uid
    static inline constinit Signal<bool, QString> S_AVATAR_CHANGE {"ChatManager.S_AVATAR_CHANGE"}; // success, chat uid
    static inline constinit Signal<Background> UPDATE_CHAT_BACKGROUND {"ChatManager.UPDATE_CHAT_BACKGROUND"};
};
