#include "sys/chatManager/IncomingMessages.h"

#include "Config.h"
#include "platform/Attention.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/chatManager/ChatHistory.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/chatManager/ChatReading.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/LatestChats.h"
#include "sys/chatManager/MessagesController.h"
#include "sys/chatManager/OpenChat.h"
#include "sys/chatManager/Strangers.h"
#include "sys/errors/tellFailure.h"
#include "sys/imageManager/ImageUploader.h"
#include "sys/notificationManager/InnerNotificationManager.h"
#include "sys/php/PHP.h"
#include "sys/sound/SoundController.h"
#include "sys/sqlite/SQLite.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/ChatRoomType.h"
#include "type/TextMark.h"
#include "utils/Convert.h"
#include "utils/joinedLines.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"

#include <QHash>
#include <QSet>

#include <algorithm>
#include <cmath>

namespace {
using Chat = ChatManager::Chat;

// A message record: ids of the server are positive, a copy that awaits its confirmation has minus its `mid`.
struct Record {
    QJsonObject data {};
    double id = 0;
    double mid = 0; // 0 = not sent from this device
    bool isOwn = false;

    bool isConfirmation() const { return mid != 0 && id >= 0; }
};

Record read(const QJsonObject& data)
{
    const double mid = Convert::toNumber(data["mid"]);
    return {.data = data,
        .id = Convert::toNumber(data["id"]),
        .mid = std::isnan(mid) ? 0 : mid,
        .isOwn = Convert::toText(data["user_uid"]) == Auth::uid()};
}

QString chatOf(const QJsonObject& data)
{
    const QString uid = Convert::toText(data["chatUID"]);
    return uid.isEmpty() ? Convert::toText(data["chat_uid"]) : uid;
}

// Messages of chats that the server is being asked for, in their order.
constinit OfSession<QHash<QString, std::vector<Record>>> waiting;

// The user's own messages that no database holds: it is not open yet, or the disk is full.
constinit OfSession<std::vector<QJsonObject>> unstored;

// Chats with a message since the last connection. Before the first one some may have been missed; later on a step in
// the numbers only says that one was removed.
constinit OfSession<QSet<QString>> continued;

void lookForGap(const Record& record)
{
    const QString chatUID = chatOf(record.data);
    if (!SQLite::isReady() || record.id <= 0 || continued().contains(chatUID))
        return;
    continued().insert(chatUID);
    SQLite::beginRunAfterGap(record.data);
}

void store(const Record& record)
{
    if (SQLite::isReady())
        SQLite::call_makeMessage(
            [record](const SQLRespond& respond) {
                if (respond.error && record.id < 0)
                    unstored().push_back(record.data);
            },
            record.data);
    else if (record.mid != 0)
        unstored().push_back(record.data);
}

void forgetUnstored(double id)
{
    std::erase_if(unstored(), [id](const QJsonObject& message) { return Convert::toNumber(message["id"]) == id; });
}

// The database sends again what it holds.
void onConnected()
{
    continued().clear();
    const auto messages = unstored();
    for (const QJsonObject& message : messages) {
        const Record record = read(message);
        const QString chatUID = chatOf(message);
        const QString text = message["text"].toString();
        if (record.id < 0 && !ChatVO::isLocal(chatUID) && !text.startsWith(TextMark::LOCAL))
            MessagesController::sendTextMessages(
                chatUID, {QJsonObject {{"text", message["address"].toString() + text}, {"mid", record.mid}}});
    }
}

void onDatabase()
{
    for (const QJsonObject& message : std::exchange(unstored(), {}))
        SQLite::call_makeMessage({}, message);
    if (WS::connected())
        SQLite::sendPendingMessages();
}

// A page of the server may have brought it before its confirmation.
bool dropCopyOf(const Chat& chat, const Record& record)
{
    const bool isTwice = chat->getMessageById(record.id) && chat->deleteMessage(-record.mid);
    if (isTwice)
        ChatManager::S_MESSAGES.invoke();
    return isTwice;
}

// What others wrote at the same time may have come while it was on its way, and stands before it at the server. More
// own ones may wait between them.
bool putInOrder(ChatVO& chat, const std::shared_ptr<ChatMessageVO>& confirmed)
{
    auto& messages = chat.messages();
    const auto place = std::ranges::find(messages, confirmed);
    const auto isEarlier = [&](const auto& other) { return other->id() > 0 && other->id() < confirmed->id(); };
    if (std::none_of(place, messages.end(), isEarlier))
        return false;
    std::stable_partition(place, messages.end(), isEarlier);
    for (auto moved = place; moved != messages.end(); ++moved)
        (*moved)->stiking = ChatMessageVO::STICKING_NOT_DEFINED;
    chat.lastMessagesHash = QString();
    return true;
}

// Gives whether it confirms a message on the screen.
bool showInOpenChat(const Chat& chat, const Record& record)
{
    if (record.isConfirmation()) {
        if (dropCopyOf(chat, record))
            return true;
        if (const auto confirmed = chat->updateMessage(record.data, true)) {
            if (putInOrder(*chat, confirmed))
                ChatManager::S_MESSAGES.invoke();
            else
                ChatManager::S_MESSAGE_UPDATED.invoke(confirmed);
            return true;
        }
    }
    if (!Strangers::waits(chat) && !chat->getMessageById(record.id)) {
        const auto message = make<ChatMessageVO>(record.data);
        if (const QString avatar = chat->getUserAvatar(message->userUID()); !avatar.isEmpty())
            message->setAvatar(avatar);
        chat->messages().push_back(message);
        ChatManager::S_MESSAGE.invoke(message);
    }
    return false;
}

// The last message stays when an older one is confirmed or was known before.
bool isLast(const ChatVO& chat, const Record& record)
{
    const double last = chat.messageID();
    if (last < 0)
        return !record.isConfirmation() || -last <= record.mid;
    return record.id < 0 || record.id >= last;
}

// `isRead`: all before it was.
void count(const Chat& chat, const Record& record, bool isRead)
{
    const bool isNew = !record.isOwn && record.id > chat->messageID();
    const int unread = chat->unreaded();
    if (isLast(*chat, record)) {
        ChatReading::setLast(chat, record.data, isNew && !isRead);
        SinceAsked::onMessage(chat->uid());
    }
    if (chat->unreaded() > unread) {
        SinceAsked::onUnread(chat->uid(), record.id);
        if (!chat->questionID().isEmpty())
            ChatNeighbours::questions.onUnread(*chat);
    }
    if (record.isOwn && record.id > 0)
        ChatReading::askUnlessRead(chat);
    else if (!record.isOwn && OpenChat::chat() == chat)
        ChatReading::onShown(chat);
    if (record.id > 0 && OpenChat::chat() == chat)
        ChatReading::onMessage(chat, record.id);
    if (chat->unreaded() != unread)
        ChatManager::S_CHAT_UNREADED_UPDATED.invoke(chat);
}

void moveUp(const Chat& chat, const QDateTime& before)
{
    if (chat->type() == ChatRoomType::QUESTION || chat->isPublicQuestion())
        ChatNeighbours::answers.onMessage(chat, before);
    if (chat->type() == ChatRoomType::CHANNEL)
        ChatNeighbours::channels.onMessage(chat, before);
    else if (chat->type() != ChatRoomType::QUESTION)
        LatestChats::moveUp(chat, before);
    ChatManager::S_CHAT_UPDATED.invoke(chat);
}

void play(const Chat& chat, const Record& record, bool confirmsShown)
{
    const Chat& open = OpenChat::chat();
    if (open != chat) {
        if (record.id > 0 && (open || record.mid == 0) && !ChatNeighbours::isCallActive())
            SoundController::playChatMessageNotification();
    } else if (!record.isOwn) {
        SoundController::playChatMessageReceive();
    } else if (!confirmsShown && !Config::PLATFORM_APPLE()) {
        SoundController::playChatMessageSent();
    }
}

void take(const Chat& chat, const Record& record)
{
    const QDateTime before = chat->getDate();
    const bool isFromHere = record.isConfirmation() && chat->messageID() < 0;
    const bool isRead = OpenChat::isBeingRead(*chat);
    const bool confirmsShown = chat == OpenChat::chat() && showInOpenChat(chat, record);
    // Somebody may have closed the session on the way.
    if (chat->isDisposed())
        return;
    count(chat, record, isRead);
    moveUp(chat, before);
    if (!record.isOwn && !OpenChat::isOnScreen(*chat)) {
        InnerNotificationManager::S_NOTIFICATION_NEED.invoke();
        if (chat->getPushAllowed() && Auth::getPushNitificationsAllowed())
            Attention::ask();
    }
    play(chat, record, confirmsShown);
    if (record.isOwn && record.id > 0 && !chat->questionID().isEmpty())
        ChatNeighbours::questions.onAnswer(*chat, isFromHere);
    // Whom the user answers on his other phone is no stranger here either.
    if (record.isOwn && record.id > 0)
        Strangers::admit(chat);
}

void onFetched(const QString& chatUID, const PHPRespond& respond, const SinceAsked& since)
{
    const auto records = waiting().take(chatUID);
    const Chat chat = KnownChats::take(respond, since);
    if (!chat || records.empty())
        return;
    Strangers::onNewChat(chat, records.front().data);
    for (const Record& record : records)
        take(chat, record);
}

void onMessage(const QJsonObject& message)
{
    const QString chatUID = chatOf(message);
    if (chatUID.isEmpty())
        return;
    Record record = read(message);
    record.data["chatUID"] = record.data["chat_uid"] = chatUID;
    if (record.isConfirmation())
        forgetUnstored(-record.mid);
    store(record);
    lookForGap(record);
    ChatHistory::onNews(chatUID, record.data);
    if (record.isConfirmation())
        MessagesController::newRemoteMessage(Convert::toInt64(record.mid));

    if (const auto asked = waiting().find(chatUID); asked != waiting().end()) {
        asked->push_back(record);
    } else if (const Chat chat = KnownChats::find(chatUID)) {
        take(chat, record);
    } else {
        waiting()[chatUID].push_back(record);
        KnownChats::ask(
            chatUID, [=](const PHPRespond& respond, const SinceAsked& since) { onFetched(chatUID, respond, since); });
    }
}

void onEdited(const QJsonObject& edit)
{
    const QString chatUID = chatOf(edit);
    const double id = Convert::toNumber(edit["id"]);
    // Without a text it is no news but a refusal, and would empty the message.
    if (std::isnan(id) || !edit["text"].isString())
        return;
    SQLite::call_updateMessage({}, Convert::toInt64(id), edit["text"].toString());
    ChatHistory::onChange(chatUID);
    const Chat chat = KnownChats::find(chatUID);
    if (!chat)
        return;
    const bool isLast = chat->messageID() == id;
    const auto message = chat->updateMessage(edit);
    if (message && chat == OpenChat::chat())
        ChatManager::S_MESSAGE_UPDATED.invoke(message);
    if (isLast) {
        SinceAsked::onMessage(chat->uid());
        LatestChats::save();
        ChatManager::S_CHAT_UPDATED.invoke(chat);
    }
}

// The uid as a copy: that of the message ends with it.
void remove(QString chatUID, double id)
{
    forgetUnstored(id);
    SQLite::call_removeMessage({}, Convert::toInt64(id));
    ChatHistory::onChange(chatUID);
    const Chat chat = KnownChats::find(chatUID);
    if (!chat)
        return;
    const bool wasLast = chat->messageID() == id;
    SinceAsked::onRemoved(chatUID, id);
    const int unread = chat->unreaded();
    chat->deleteMessage(id);
    chat->update({{"unreaded", unread}});
    const bool isCounted = id > 0 && unread > 0;
    // Only the server knows what now is the last message of a chat that is not loaded, and how many are unread.
    if (!chat->isLocal() && (isCounted || (wasLast && !chat->messageVO())))
        KnownChats::renew(chatUID);
    if (wasLast)
        LatestChats::place(chat);
    if (chat == OpenChat::chat())
        ChatManager::S_MESSAGES.invoke();
    ChatManager::S_CHAT_UPDATED.invoke(chat);
}

// Of a chat that is not open only the last message may be there.
std::shared_ptr<ChatMessageVO> messageIn(const ChatVO& chat, double id)
{
    const auto loaded = chat.getMessageById(id);
    return !loaded && chat.messageID() == id ? chat.messageVO() : loaded;
}

// A message that was sent twice loses a copy, and keeps its picture: only who removes it himself comes here.
void endPicture(const QString& chatUID, double id)
{
    const Chat chat = KnownChats::find(chatUID);
    const auto message = chat ? messageIn(*chat, id) : nullptr;
    if (!message || !message->isOwn())
        return;
    message->decrypt(chat->chatSecurityKey(), chat->pin());
    const auto& payload = message->systemMessageVO();
    if (payload && !payload->imageUID().isEmpty())
        ImageUploader::onMessageRemoved(payload->imageUID());
}

void onRemoved(const QJsonObject& removal)
{
    const double id = Convert::toNumber(removal["id"]);
    if (std::isnan(id) || removal["error"] == true)
        return;
    endPicture(chatOf(removal), id);
    remove(chatOf(removal), id);
}

void removeCopy(const MessageData& message) { remove(message.chatUID, -double(message.mid)); }

void onRefused(const MessageData& message)
{
    const Chat chat = KnownChats::find(message.chatUID);
    const auto copy = chat ? messageIn(*chat, -double(message.mid)) : nullptr;
    const QString text = copy && !copy->crypted() && !copy->systemMessageVO() ? copy->text() : QString();
    removeCopy(message);
    if (text.isEmpty())
        return;
    chat->draft = joinedLines(text, chat->draft);
    IncomingMessages::S_TEXT_REFUSED.invoke(message.chatUID);
}

void onDuplicate(const MessageData& message)
{
    removeCopy(message);
    // The server has the message: its copy comes with the newest page.
    if (OpenChat::is(message.chatUID))
        ChatManager::activateChat();
}

void onWriting(const WSClient::Writing& writing)
{
    if (OpenChat::is(writing.chatUID))
        ChatManager::S_USER_WRITING.invoke({writing.userUID, writing.userName, writing.chatUID});
}
}

void IncomingMessages::init()
{
    SQLite::S_READY.add(&onDatabase);
    WS::S_CONNECTED.add(&onConnected);
    WSClient::S_CHAT_MSG.add(&onMessage);
    WSClient::S_CHAT_MSG_UPDATED.add(&onEdited);
    WSClient::S_CHAT_MSG_REMOVED.add(&onRemoved);
    WSClient::S_REMOVE_MESSAGE.add(&onRefused);
    WSClient::S_BLOCKED_NO_SLOTS_MESSAGE.add(&onRefused);
    WSClient::S_DUPLICATED_MESSAGE.add(&onDuplicate);
    WSClient::S_USER_WRITING.add(&onWriting);
}

void IncomingMessages::onPage(const Chat& chat)
{
    const auto last = chat->newestReceived();
    if (!last || chat->messageID() < 0 || last->id() <= chat->messageID())
        return;
    const QDateTime before = chat->getDate();
    ChatReading::setLast(chat, last->rawObject());
    SinceAsked::onMessage(chat->uid());
    if (LatestChats::find(chat->uid()))
        LatestChats::place(chat);
    else
        moveUp(chat, before);
}

void ChatManager::removeMessage(const Message& message)
{
    if (!message)
        return;
    if (message->id() > 0) {
        // A slow line must not go on with a wrong photo until the server has answered.
        if (tellUnlessSent(WSClient::call_removeMessage(message->chatUID(), Convert::toInt64(message->id()))))
            endPicture(message->chatUID(), message->id());
    } else if (message->id() < 0) {
        MessagesController::newRemoteMessage(-Convert::toInt64(message->id()));
        endPicture(message->chatUID(), message->id());
        remove(message->chatUID(), message->id());
    }
}
