/*
 * Runs the app's managers behind empty screens instead of the real ones. The constructor starts
 * the managers, signIn() waits for the socket and the database, loadList() fetches the chats and
 * open() puts one of them on the screen. Two listeners at file level help: one prepares database
 * and users whenever a session is authorized, the other counts the message pages that open() waits
 * for. Tests then compare what the chat shows, what the server has and what the store keeps.
 */
#include "support/EngineTest.h"

#include "MobileGui.h"
#include "platform/Clock.h"
#include "sys/auth/Auth.h"
#include "sys/auth/SessionEnd.h"
#include "sys/chatManager/MessagesController.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/sqlite/SQLite.h"
#include "sys/store/Store.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/ws/WS.h"
#include "type/Screens.h"
#include "utils/Json.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"

#include <QDateTime>

namespace {
int pages = 0; // that the server has sent of the open chat
void countPage() { ++pages; }

void startSession()
{
    SQLite::init();
    UsersManager::init();
}
}

EngineTest::EngineTest(const QStringList& serverArguments)
    : ServerTest(serverArguments)
{
    pose("android"); // a phone that knows its network
    NetworkManager::init();
    MessagesController::init();
    WS::init();
    ChatManager::init();
    // Added before signIn() can fire the signal, since signIn() waits for the database that
    // startSession() opens.
    Auth::S_AUTHORIZED.add(&startSession);
    ChatManager::S_REMOTE_MESSAGES_STOP_LOADING.add(&countPage);
}

void EngineTest::signIn(const QString& phone)
{
    sendCode(phone);
    ASSERT_TRUE(untilTrue([] { return WS::connected() && SQLite::isReady(); }));
}

void EngineTest::loadList()
{
    ChatManager::getChats();
    ASSERT_TRUE(untilTrue([] { return ChatManager::allChats().size() > 10; }));
}

void EngineTest::lookAt(const ScreenClass& screen)
{
    screens.show(screen);
    EXPECT_TRUE(untilTrue([&] { return MobileGui::mainScreenClass() == &screen; }));
}

void EngineTest::startAnew()
{
    SessionEnd::empty();
    // Runs startSession() again without a new login at the server.
    Auth::S_AUTHORIZED.invoke();
    loadList();
}

ChatManager::Chat EngineTest::open(const QString& userUID)
{
    lookAt(Screens::ChatScreen);
    // The counter is shared by the whole process, so pages of a chat opened earlier would spoil
    // the wait for exactly two.
    pages = 0;
    ChatManager::openChatByUserUIDs({userUID});
    EXPECT_TRUE(untilTrue([] { return pages == 2; }));
    // They are on the screen when the database has answered.
    bool stored = false;
    SQLite::call_getMessages([&] { stored = true; }, "");
    EXPECT_TRUE(untilTrue([&] { return stored; }));
    return ChatManager::getCurrentChat();
}

QString EngineTest::leaveChatWith(const QString& userUID)
{
    // Read first: once the user has left, the lookup gives null.
    const QString uid = ChatManager::getChatWithUsersList({userUID})->uid();
    ChatManager::removeUser(uid);
    EXPECT_TRUE(untilTrue([&] { return !ChatManager::getChatWithUsersList({userUID}); }));
    return uid;
}

QJsonArray EngineTest::messagesAtServer(const QString& chatUID)
{
    return Json::parse(server.ask("messages " + chatUID, "messages ")).toArray();
}

QStringList EngineTest::textsAtServer(const QString& chatUID, int count)
{
    QStringList texts;
    for (const QJsonValue& message : messagesAtServer(chatUID))
        texts += message["text"].toString();
    // With 5 texts and a count of 2 this starts at index 3; with fewer texts than asked for, max()
    // holds the start at 0 and all come back.
    return texts.mid(std::max(0, int(texts.size()) - count));
}

bool EngineTest::hasKept(const char* storeKey)
{
    // The optional tells "not answered yet" from "answered with nothing". The callback shares its
    // ownership, so an answer after the time limit still has a place to go.
    const auto kept = std::make_shared<std::optional<QJsonValue>>();
    Store::load(storeKey, [kept](const QJsonValue& records) { *kept = records; });
    EXPECT_TRUE(untilTrue([&] { return kept->has_value(); }));
    return !kept->value_or(QJsonValue()).toObject().isEmpty();
}

QStringList EngineTest::shown(const ChatVO& chat, int count)
{
    QStringList texts;
    const auto& messages = chat.messages();
    // std::ssize is signed, so 3 messages and a count of 5 give -2, which max() lifts to 0; an
    // unsigned size would wrap round.
    for (auto i = std::max<std::ptrdiff_t>(0, std::ssize(messages) - count); i < std::ssize(messages); ++i) {
        messages[i]->decrypt(chat.chatSecurityKey(), chat.pin());
        texts += messages[i]->text();
    }
    return texts;
}
