/*
 * Gets a server chat for chats that were begun on the device, and moves their messages there. A
 * wish from the connection, the list or the database reaches startAll, which begins a round.
 * startNext asks for one chat, onStarted gives it the server's uid, moveMessages rewrites its
 * stored messages, and onMoved calls startNext again until no local chat is left to try. The Round
 * is handed on from callback to callback, so chats are handled one after another. uidNow finds the
 * new uid by the old one.
 */
#include "sys/chatManager/OfflineChats.h"

#include "platform/Clock.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/auth/inThisSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatPins.h"
#include "sys/chatManager/ChatReading.h"
#include "sys/chatManager/ChatSettings.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/LatestChats.h"
#include "sys/chatManager/OpenChat.h"
#include "sys/crypter/Crypter.h"
#include "sys/php/PHP.h"
#include "sys/sqlite/SQLite.h"
#include "sys/store/FreshRequest.h"
#include "sys/store/KeptRecords.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/ws/WS.h"
#include "type/ChatRoomType.h"
#include "type/TextMark.h"
#include "utils/Convert.h"
#include "utils/TextUtils.h"
#include "utils/findFirst.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"

namespace {
using Chat = ChatManager::Chat;

constexpr int mostMessages = 400;

void startAll(const FreshRequest::Answered& answered);

struct State {
    FreshRequest request {&startAll};
};

constinit OfSession<State> state;

// By the uid that a chat had here: {uid}
KeptRecords& started()
{
    static auto* records = new KeptRecords("startedChats");
    return *records;
}

// One round through all of them.
struct Round {
    FreshRequest::Answered answered {};
    QStringList refused {}; // by the server
};

void startNext(const Round& round);

struct Keys {
    QString former {};
    QString present {};
    QString formerPin {};
    QString presentPin {};
};

QString recipher(const QString& cipher, const Keys& keys)
{
    return Crypter::crypt(Crypter::decrypt(cipher, keys.former), keys.present);
}

// What was forwarded has a cipher of its own inside the message.
QString changeKeyInside(const QString& text, const Keys& keys)
{
    // Only a forwarded original is rewritten; other text comes back as it was. The inner cipher
    // uses the chat key alone, also in a locked message.
    QJsonObject payload = ChatSystemMsgVO::read(text);
    if (payload["type"] != QLatin1String(ChatSystemMsgVO::TYPE_FORWARDED))
        return text;
    QJsonObject original = payload["additionalData"].toObject();
    original["text"] = recipher(original["text"].toString(), keys);
    payload["additionalData"] = original;
    return ChatSystemMsgVO::write(payload);
}

QString changeKey(const QString& text, const Keys& keys)
{
    // The marks in front are not enciphered and stay as they are. A locked text has two layers,
    // the chat key outside and the PIN inside. So it is opened with the former key, then the
    // former PIN, and closed in the reverse order.
    const qsizetype start = TextMark::endOfAll(text);
    const QString marks = text.left(start);
    const QString clear = Crypter::decrypt(text.mid(start), keys.former);
    if (!marks.endsWith(TextMark::LOCKED))
        return marks + Crypter::crypt(changeKeyInside(clear, keys), keys.present);
    const QString unlocked = Crypter::decryptAES(clear, keys.formerPin);
    // If the PIN does not open it, the inner layer stays untouched and only the outer one gets the
    // new key.
    const QString locked
        = unlocked.isEmpty() ? clear : Crypter::cryptAES(changeKeyInside(unlocked, keys), keys.presentPin);
    return marks + Crypter::crypt(locked, keys.present);
}

void onMoved(const Chat& chat, const Round& round)
{
    // The messages now lie under the new uid, so an open chat loads them again, and what waited
    // for the server's chat can leave.
    if (chat == OpenChat::chat())
        ChatManager::activateChat();
    SQLite::sendPendingMessages();
    startNext(round);
}

// What a local chat had before the server knew it.
struct Former {
    QString uid {};
    QString key {};
    QString pin {};
    double lastMessage = 0;
};

Keys keysOf(const ChatVO& chat, const Former& former)
{
    // When the chat is not locked now, messages that were locked stay under the former PIN.
    return {former.key, chat.chatSecurityKey(), former.pin, chat.locked() ? chat.pin() : former.pin};
}

void moveMessages(const Chat& chat, const Former& former, const Round& round)
{
    const Keys keys = keysOf(*chat, former);
    const QString newUID = chat->uid();
    // With the same key the ciphers still hold, and only the uid is changed in the database.
    if (keys.present == keys.former) {
        SQLite::updateChatUidInMessages([=] { onMoved(chat, round); }, former.uid, newUID);
        return;
    }
    SQLite::call_getMessages(
        [=](const SQLRespond& respond) {
            QJsonArray moved;
            for (const QJsonValue& row : respond.data)
                moved.append(QJsonObject {
                    {"id", row["id"]}, {"chat_uid", newUID}, {"text", changeKey(row["text"].toString(), keys)}});
            if (moved.isEmpty())
                onMoved(chat, round);
            else
                SQLite::call_updateMessages_chatUid_text([=] { onMoved(chat, round); }, moved);
        },
        former.uid, -1, mostMessages);
}

void changeKeyOfLastMessage(const Chat& chat, const Former& former)
{
    // Only an unconfirmed last message, with an id below zero, is still under the former key.
    // Another id means that the server's answer has brought a different one, and an equal key
    // leaves nothing to change.
    if (former.lastMessage >= 0 || chat->messageID() != former.lastMessage || former.key == chat->chatSecurityKey())
        return;
    QJsonObject message = chat->messageVO()->rawObject();
    message["text"] = changeKey(message["text"].toString(), keysOf(*chat, former));
    ChatReading::setLast(chat, message);
}

void onRefused(const Chat& chat, const QString& error, Round round)
{
    // The round is a copy, so the uid can be added. Without it startNext would find the same chat
    // again and never end.
    round.refused += chat->uid();
    if (error.startsWith(QLatin1String("chat.04")) && chat == OpenChat::chat())
        ChatManager::S_ERROR_CANT_OPEN_CHAT.invoke(error);
    startNext(round);
}

void onStarted(const Chat& local, const PHPRespond& respond, const SinceAsked& since, const Round& round)
{
    if (!round.answered)
        return;
    if (respond.isNetworkError())
        return round.answered(FreshRequest::End::Lost);
    const QString newUID = Convert::toText(respond.data["uid"]);
    if (since.isGone(local->uid()))
        return startNext(round);
    if (respond.error || newUID.isEmpty())
        return onRefused(local, respond.errorMsg, round);
    // Taken before rename and fill, which may replace these values. moveMessages needs the old
    // ones to find and open the stored ciphers.
    const Former former {local->uid(), local->chatSecurityKey(), local->pin(), local->messageID()};
    const Chat chat = KnownChats::rename(local, newUID);
    started().set(former.uid, {{"uid", newUID}});
    OpenChat::follow(former.uid, newUID);
    KnownChats::fill(respond.data.toObject(), since);
    changeKeyOfLastMessage(chat, former);
    ChatPins::move(former.uid, newUID);
    ChatSettings::move(former.uid, newUID);
    LatestChats::place(chat);
    ChatPins::load(chat, inThisSession([=] { moveMessages(chat, former, round); }));
}

void startNext(const Round& round)
{
    if (!round.answered)
        return;
    // A chat drops out of this search by getting a server uid or by being refused, which is what
    // ends the round.
    const Chat chat = findFirst(ChatManager::allChats(),
        [&](const Chat& each) { return each->isLocal() && each->partner() && !round.refused.contains(each->uid()); });
    if (!chat)
        return round.answered(FreshRequest::End::Answered);
    const auto onReply
        = [=, since = SinceAsked()](const PHPRespond& respond) { onStarted(chat, respond, since, round); };
    PHP::chat_startOffline(onReply, chat->partner()->uid(), chat->securityKey());
}

void startAll(const FreshRequest::Answered& answered)
{
    // Before the list and the database are there the round is refused; S_LATEST and S_READY wish
    // for it again.
    if (!WS::connected())
        answered(FreshRequest::End::Lost);
    else if (!ChatManager::isListHeld() || !SQLite::isReady())
        answered(FreshRequest::End::Refused);
    else
        startNext({answered});
}

void want() { state().request.want(); }

void onConnected()
{
    started().whenLoaded({});
    want();
}
}

void OfflineChats::init()
{
    WS::S_CONNECTED.add(&onConnected);
    // The stored list and the database may come after the connection.
    ChatManager::S_LATEST.add(&want);
    SQLite::S_READY.add(&want);
}

QString OfflineChats::uidNow(const QString& uid)
{
    // A local uid that the server has not replaced yet comes back unchanged.
    return ChatVO::isLocal(uid) && started().contains(uid) ? started().value(uid)["uid"].toString() : uid;
}

Chat OfflineChats::make(const QString& partnerUID)
{
    QJsonObject partner {{"uid", partnerUID}};
    if (const auto user = UsersManager::getFullUserData(partnerUID)) {
        partner["name"] = user->name();
        partner["username"] = user->login();
        partner["avatar"] = user->getAvatarURL();
        partner["type"] = user->type();
    }
    const qint64 now = Clock::unixMilliseconds();
    // The uid is the local flag and the time in milliseconds, while created and accessed are in
    // whole seconds: 1700000000123 gives 1700000000. The key is made here, so messages can be
    // enciphered before the server has answered; startNext sends it along.
    const auto chat = ::make<ChatVO>(QJsonObject {
        {"uid", ChatVO::LOCAL_CHAT_FLAG + QString::number(now)},
        {"type", ChatRoomType::PRIVATE},
        {"created", now / 1000},
        {"accessed", now / 1000},
        {"ownerID", Auth::uid()},
        {"securityKey", TextUtils::generateRandomString(ChatVO::TEXT_KEY_LENGTH)},
        {"users", QJsonArray {partner}},
    });
    LatestChats::add(chat);
    state().request.renew();
    return chat;
}
