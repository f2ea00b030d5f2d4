#include "sys/notificationManager/PushNotificationsNative.h"

#include "Config.h"
#include "MobileGui.h"
#include "bridges/MorvaneExtension.h"
#include "platform/Application.h"
#include "platform/Delayed.h"
#include "platform/PushClient.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/OpenChat.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/echo/echo.h"
#include "sys/phonebookManager/PhonebookManager.h"
#include "sys/php/PHP.h"
#include "sys/sqlite/SQLite.h"
#include "sys/ws/WSClient.h"
#include "type/Screens.h"
#include "utils/Convert.h"
#include "utils/Json.h"

#include <QSet>

namespace {
constexpr const char* TYPE_TEXT = "text";
constexpr const char* TYPE_CHANNEL = "channel";
constexpr const char* TYPE_CHALLENGE = "challenge";
constexpr const char* NEW_PHONE = "new-phone";
constexpr const char* TYPE_URL = "url";
constexpr const char* TYPE_PHASE = "phase";

constexpr const char* linkScheme = "morvane://";
constexpr int numUntilTheServersCopy = 10000; // above the chat's other messages

struct State {
    bool started = false;
    QString token {};
    bool authorised = false;
    std::optional<QJsonObject> target {}; // what the app was opened for, until it is acted on
    // A notification or the launch has been handled since the app came to the foreground.
    bool invoked = false;

    QJsonArray records {}; // of the messages that came as notifications
    bool saving = false;
    bool saved = false; // they only tell which chat to open, and go with the next ones
    bool opensChat = false; // theirs, once they are saved
    QString awaitedChat {}; // until the chats have come
};

State& state()
{
    static auto* now = new State;
    return *now;
}

void log(const char* method, const QString& data, bool error = false)
{
    echo("PushNotificationsNative", method, data, error);
}

// --- Token and sleep ---

void sendToken()
{
    PHP::set_token(
        [](const PHPRespond& respond) {
            if (respond.error)
                log("sendToken", respond.errorMsg, true);
        },
        state().token);
}

void onToken(const QString& token)
{
    state().token = token;
    if (state().authorised)
        sendToken();
}

void onRegistrationFailed(int id, const QString& message)
{
    log("onRegistrationFailed", QString::number(id) + ' ' + message, true);
}

void onAuthorized()
{
    state().authorised = true;
    if (state().token.isEmpty())
        log("onAuthorized", "Empty token");
    else
        sendToken();
}

void onNeedAuthorization()
{
    state().authorised = false;
    // The next user's database is no place for them.
    state().records = {};
    state().saved = false;
    state().awaitedChat.clear();
}

void onActivate() { WSClient::call_sleepMode(false); }

void onDeactivate()
{
    state().invoked = false;
    WSClient::call_sleepMode(true);
}

// --- The target ---

// Whether screens can be opened now.
bool isAppReady()
{
    if (state().target && Convert::asText((*state().target)["type"]) == TYPE_PHASE) {
        Auth::updateAfterPhasePush();
        state().target.reset();
        return false;
    }
    const bool atLogin = MobileGui::mainScreenClass() == &Screens::AuthScreen;
    if (!Auth::hasSession() && !atLogin)
        return false;
    if (MobileGui::dialogShowed)
        DialogManager::closeDialog();
    if (atLogin)
        state().target.reset();
    return MobileGui::centerScreen && !atLogin;
}

void openChat(const QString& chatUID)
{
    const auto data = make<ChatScreenData>();
    data->chatUID = chatUID;
    MobileGui::showChatScreen(data);
}

void openChatWithOrbifynUser(quint32 id)
{
    const auto data = make<ChatScreenData>();
    data->type = ChatScreenType::OrbifynId;
    data->orbifynid = id;
    MobileGui::showChatScreen(data);
}

bool follow(const QJsonObject& target)
{
    const QString type = Convert::toText(target["type"]);
    const QString screen = Convert::toText(target["screen"]);
    if (type == TYPE_TEXT || type == TYPE_CHANNEL || type == TYPE_CHALLENGE) {
        const QString chatUID = Convert::toText(target["chatUID"]);
        if (chatUID.isEmpty())
            return false;
        openChat(chatUID);
    } else if (type == NEW_PHONE) {
        const QString phone = Convert::toText(target["phone"]);
        if (!phone.isEmpty())
            PhonebookManager::updateUserByPhone(phone);
        return false;
    } else if (type == TYPE_URL && screen == "payments") {
        MobileGui::changeMainScreen(Screens::PaymentsScreen);
    } else if (type == TYPE_URL && screen == "chat" && target.contains("orbifynID")) {
        openChatWithOrbifynUser(Convert::toUint32(target["orbifynID"]));
    } else {
        if (type != TYPE_URL)
            log("handleRemoteNotification", type + " is not handeled");
        return false;
    }
    return true;
}

// --- Messages that came as notifications ---

QJsonObject recordOf(const QJsonObject& message)
{
    QJsonObject record {
        {"status", "created"},
        {"id", message["id"]},
        {"chat_uid", message["chatUID"]},
        {"num", numUntilTheServersCopy},
        {"created", message["created"]},
        {"text", message["text"]},
        {"user_uid", message["userUid"]},
        {"user_name", message["messageFrom"]},
    };
    if (message.contains("avatar"))
        record["user_avatar"] = message["avatar"];
    return record;
}

// Nothing when any part of the text is not what the phone keeps.
QJsonArray recordsOf(const QString& stored)
{
    QJsonArray records;
    for (const QJsonValue& text : Json::parse(stored).toArray()) {
        const QJsonValue message = Json::parse(text.toString());
        if (!message.isObject())
            return {};
        records.append(recordOf(message.toObject()));
    }
    return records;
}

// A chat that the server has not listed yet may still come.
bool isReachable(const QString& chatUID)
{
    return ChatManager::getChatByUID(chatUID) || ChatManager::latestsResponded();
}

void save();

void onChatList()
{
    if (state().awaitedChat.isEmpty() || !isReachable(state().awaitedChat))
        return;
    ChatManager::S_LATEST.remove(&onChatList);
    state().awaitedChat.clear();
    save();
}

void showChatsOfMessages()
{
    QSet<QString> chats;
    for (const QJsonValue& record : std::as_const(state().records))
        chats.insert(Convert::toText(record["chat_uid"]));
    QString chatUID = state().target ? Convert::toText((*state().target)["chatUID"]) : QString();
    if (chatUID.isEmpty() && chats.size() == 1)
        chatUID = *chats.begin();

    if (chatUID.isEmpty()) {
        MobileGui::changeMainScreen(Screens::RootScreen);
    } else if (!isReachable(chatUID)) {
        state().awaitedChat = chatUID;
        ChatManager::S_LATEST.add(&onChatList);
        ChatManager::getChats();
        return;
    } else if (MobileGui::mainScreenClass() == &Screens::ChatScreen && OpenChat::is(chatUID)) {
        ChatManager::activateChat();
    } else {
        openChat(chatUID);
    }
    state().target.reset();
}

void onSaved()
{
    // A long list is written in several statements, each with an answer.
    if (!std::exchange(state().saving, false))
        return;
    state().saved = true;
    if (state().opensChat && isAppReady())
        showChatsOfMessages();
}

void save()
{
    SQLite::S_READY.remove(&save);
    if (state().records.isEmpty())
        return;
    if (!SQLite::isReady()) {
        SQLite::S_READY.add(&save);
        return;
    }
    state().saving = true;
    SQLite::call_makeMessages(&onSaved, state().records);
}

QJsonArray takeStoredMessages()
{
    if (!MobileGui::mte)
        return {};
    const QString stored = MobileGui::mte->messagesFromNotifications();
    MobileGui::mte->removeMessagesFromNotifications();
    return recordsOf(stored);
}

void readMessages()
{
    const QJsonArray messages = takeStoredMessages();
    if (messages.isEmpty()) {
        PushNotificationsNative::handleRemoteNotification();
        return;
    }
    // Earlier ones may still wait for the database: the phone no longer has them.
    if (std::exchange(state().saved, false))
        state().records = {};
    for (const QJsonValue& message : messages)
        state().records.append(message);
    save();
}

// --- How the app was opened ---

void checkLaunch()
{
    if (std::exchange(state().invoked, true))
        return;
    state().opensChat = false;
    readMessages();
}

void onResumed(const QJsonObject& payload)
{
    if (std::exchange(state().invoked, true))
        return;
    state().target = payload;
    state().opensChat = true;
    readMessages();
}

std::optional<QJsonObject> targetOf(const QString& link)
{
    const qsizetype scheme = link.indexOf(linkScheme);
    if (scheme < 0)
        return {};
    const QStringList parts = link.mid(scheme + qstrlen(linkScheme)).split('/');
    const QString value = parts.value(1);
    if (parts[0] == "payments")
        return QJsonObject {{"type", TYPE_URL}, {"screen", "payments"}};
    if (parts[0] == "user" && !value.isEmpty())
        return QJsonObject {{"type", TYPE_URL}, {"screen", "chat"}, {"orbifynID", qint64(Convert::toUint32(value))}};
    if (parts[0] == "conv" && !value.isEmpty())
        return QJsonObject {{"type", TYPE_TEXT}, {"screen", "chat"}, {"chatUID", value}};
    return {};
}

void onInvoke(const QString& reason, const QStringList& arguments)
{
    if (reason == "openUrl" && !arguments.isEmpty()) {
        if (const auto target = targetOf(arguments.first())) {
            state().target = target;
            PushNotificationsNative::handleRemoteNotification();
        }
    } else if (reason != "notification") {
        // The event of a notification may still come within this frame, and goes first.
        Delayed::frames(1, &checkLaunch);
    }
}

void initNotifications()
{
    if (!PushClient::isSupported()) {
        log("initNotifications", "push is not supported");
        return;
    }
    PushClient::onToken().add(&onToken);
    PushClient::onRegistrationFailed().add(&onRegistrationFailed);
    PushClient::onResumed().add(&onResumed);
    PushClient::start(Config::PUSH_SENDER_ID());
}
}

void PushNotificationsNative::init()
{
    if (std::exchange(state().started, true))
        return;
    Application::onActivate().add(&onActivate);
    Application::onDeactivate().add(&onDeactivate);
    Application::onInvoke().add(&onInvoke);
    initNotifications();
    Auth::S_AUTHORIZED.add(&onAuthorized);
    Auth::S_NEED_AUTHORIZATION.add(&onNeedAuthorization);
}

bool PushNotificationsNative::handleRemoteNotification()
{
    if (!state().target || !isAppReady())
        return false;
    const QJsonObject target = *std::exchange(state().target, std::nullopt);
    if (!follow(target))
        return false;
    // Messages that the database takes later must not lead away from here.
    state().opensChat = false;
    return true;
}

QString PushNotificationsNative::token() { return state().token; }
