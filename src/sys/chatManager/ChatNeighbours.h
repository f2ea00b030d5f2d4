#pragma once

#include "platform/Callback.h"
#include "type/ScreenClass.h"

#include <QDateTime>
#include <QStringList>

#include <memory>

class ChatVO;
class QuestionVO;
class ScreenData;

// Keeps the chats of one kind, which the list of chats leaves out.
struct ChatKeeper {
    using Chat = std::shared_ptr<ChatVO>;

    void (*add)(const Chat& chat) = [](const Chat&) {}; // a new one, or one whose record was filled again
    // False when it does not keep the chat.
    bool (*remove)(const QString& uid) = [](const QString&) { return false; };
    // A message has come; `before` is the day of the chat until then.
    void (*onMessage)(const Chat& chat, const QDateTime& before) = [](const Chat&, const QDateTime&) {};
    void (*restore)(const Answer<>& then) = [](const Answer<>& then) { then(); }; // those that the device holds
    bool (*isFresh)() = [] { return false; }; // their list has told all news since the last connection
};

struct ChatQuestions {
    using Chat = std::shared_ptr<ChatVO>;
    using Question = std::shared_ptr<QuestionVO>;

    Question (*find)(const QString& uid) = [](const QString&) { return Question(); };
    // Asks the server for one that is not known. Null when it can't be had.
    void (*ask)(const QString& uid, const Answer<Question>& reply)
        = [](const QString&, const Answer<Question>& reply) { reply(nullptr); };
    Chat (*chatAbout)(const QString& questionUID) = [](const QString&) { return Chat(); }; // the user's own
    // The server opens no chat about it; what the user reads of that is said here.
    void (*onRefused)(const QString& questionUID, const QString& error) = [](const QString&, const QString&) {};
    void (*closeAnswer)(const Chat& chat, const QString& status) = [](const Chat&, const QString&) {};

    // What happens in a chat about a question
    void (*onOpened)() = [] {};
    void (*onRead)(const ChatVO& chat) = [](const ChatVO&) {};
    void (*onUnread)(const ChatVO& chat) = [](const ChatVO&) {};
    // The server has a message of the user; `isFromHere`: this device has sent it.
    void (*onAnswer)(const ChatVO& chat, bool isFromHere) = [](const ChatVO&, bool) {};
};

// What the chat engine asks of managers that themselves build on it. Each fills its part when it starts.
class ChatNeighbours {
public:
    static inline ChatKeeper channels {}; // ChannelsManager
    static inline ChatKeeper answers {}; // AnswersManager
    static inline ChatQuestions questions {}; // QuestionsManager

    // The user is neither in the contacts nor in the phone book; false also while these are not loaded.
    static inline bool (*isStranger)(const QString& userUID) = [](const QString&) { return false; };

    struct Call {
        QString userUID {};
        const ScreenClass* backScreen = nullptr;
        std::shared_ptr<ScreenData> backScreenData {};
        QString name {};
        QString avatar {};
    };
    static inline void (*placeCall)(const Call& call) = [](const Call&) {};
    static inline bool (*isCallActive)() = [] { return false; };
    static inline bool (*hasAccount)() = [] { return false; }; // of the payments, in Switzerland
    // The question's reward is on its way to who has answered it, and the user is told so.
    static inline bool (*tellReward)(const QString& questionUID) = [](const QString&) { return false; };

    // Where the user chooses who gets a message; the answer names a chat or users.
    struct Addressee {
        QString chatUID {};
        QStringList userUIDs {};
    };
    using OnChosen = Answer<Addressee>;
    static inline void (*chooseAddressee)(const OnChosen& chosen) = [](const OnChosen&) {};
};
