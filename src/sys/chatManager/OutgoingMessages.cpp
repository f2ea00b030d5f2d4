#include "sys/chatManager/OutgoingMessages.h"

#include "langs/Lang.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/OpenChat.h"
#include "sys/crypter/Crypter.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/php/PHP.h"
#include "sys/sqlite/SQLite.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/ChatRoomType.h"
#include "type/TextMark.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"

#include <QMap>

#include <vector>

namespace {
using Chat = ChatManager::Chat;

// Texts for chats whose key is still to be fetched.
struct Waiting {
    QString text {};
    ChatManager::Outgoing outgoing {};
};
QMap<QString, std::vector<Waiting>>& waiting()
{
    static auto* texts = new QMap<QString, std::vector<Waiting>>;
    return *texts;
}

void onFetched(const QString& chatUID, const PHPRespond& respond)
{
    // The next connection tries again.
    if (respond.isNetworkError())
        return;
    const Chat chat = KnownChats::take(respond);
    const bool hasKey = chat && !chat->chatSecurityKey().isEmpty();
    if (!hasKey && waiting().contains(chatUID))
        ToastMessage::display(Lang::sendMessageFail);
    for (const Waiting& each : waiting().take(chatUID)) {
        if (hasKey)
            ChatManager::sendMessage(each.text, each.outgoing);
        else
            each.outgoing.notSent();
    }
}

void fetch(const QString& chatUID)
{
    KnownChats::ask(chatUID, [=](const PHPRespond& respond) { onFetched(chatUID, respond); });
}

void keepUntilKeyIsKnown(const QString& text, const ChatManager::Outgoing& outgoing)
{
    auto& texts = waiting()[outgoing.chatUID];
    texts.push_back({text, outgoing});
    if (texts.size() == 1)
        fetch(outgoing.chatUID);
}

void onConnected()
{
    const QStringList chats = waiting().keys();
    for (const QString& chatUID : chats)
        fetch(chatUID);
}

bool hasFreeSlot(const ChatVO& chat)
{
    const auto question = chat.getQuestion();
    return chat.type() != ChatRoomType::QUESTION || chat.hasQuestionAnswer() || !question
        || question->answersCount() < question->answersMaxCount();
}

bool isSupport(const ChatVO& chat) { return chat.type() == ChatRoomType::COMPANY && chat.pid() > 0; }
}

void OutgoingMessages::init() { WS::S_CONNECTED.add(&onConnected); }

void OutgoingMessages::clear() { waiting().clear(); }

QString OutgoingMessages::encipher(const ChatVO& chat, const QString& text)
{
    const QString key = chat.chatSecurityKey();
    if (key.isEmpty())
        return {};
    return chat.locked() ? TextMark::LOCKED + Crypter::crypt(Crypter::cryptAES(text, chat.pin()), key)
                         : Crypter::crypt(text, key);
}

QString ChatManager::cryptTXT(const QString& text)
{
    const Chat chat = getCurrentChat();
    return chat ? OutgoingMessages::encipher(*chat, text) : QString();
}

void ChatManager::sendMessage(const QString& text) { sendMessage(text, Outgoing()); }

void ChatManager::sendMessage(const QString& text, const Outgoing& outgoing)
{
    const Chat chat = outgoing.chatUID.isEmpty() ? getCurrentChat() : getChatByUID(outgoing.chatUID);
    if (!chat && outgoing.chatUID.isEmpty())
        return;
    if (!chat || chat->chatSecurityKey().isEmpty()) {
        Outgoing later = outgoing;
        later.chatUID = chat ? chat->uid() : outgoing.chatUID;
        return keepUntilKeyIsKnown(text, later);
    }
    if (!hasFreeSlot(*chat)) {
        DialogManager::alert({.title = Lang::textWarning, .text = Lang::questionToManyAnswers});
        return;
    }
    const QString cipher = OutgoingMessages::encipher(*chat, text);
    const bool isAnswer = chat->type() == ChatRoomType::QUESTION;
    const bool sent = WSClient::call_sendTextMessage({
        .chatUID = chat->uid(),
        .text = outgoing.doNotSend ? TextMark::LOCAL + cipher : cipher,
        .existingMid = outgoing.messageId,
        .addLocallyOnNetworkFailed = !isAnswer,
        .senderId = outgoing.senderId,
        // Until the server knows the chat it would refuse the message, and it would be lost.
        .doNotSendToWS = outgoing.doNotSend || chat->isLocal(),
    });
    if (!sent && isAnswer) {
        ToastMessage::display(Lang::sendMessageFail);
        outgoing.notSent();
    }
    if (isSupport(*chat) && !outgoing.doNotSend)
        WSClient::call_entryPointStart(chat->pid(), chat->uid(), text);
    OpenChat::approve(chat);
}

void ChatManager::sendTetATetMessage(const QString& text, const QString& chatUID, const QString& userUID)
{
    const Chat chat = getChatByUID(chatUID);
    const QString cipher = chat ? OutgoingMessages::encipher(*chat, text) : QString();
    if (!cipher.isNull())
        WSClient::call_sendTextMessage(
            {.chatUID = chatUID, .text = TextMark::ADDRESS + userUID + TextMark::ADDRESS + cipher});
}

void ChatManager::sendMessageToOtherChat(
    const QString& text, const QString& chatUID, const QString& key, bool anonymous)
{
    if (!key.isEmpty())
        WSClient::call_sendQMessage(chatUID, Crypter::crypt(text, key.left(ChatVO::TEXT_KEY_LENGTH)), anonymous);
}

bool ChatManager::updateMessage(const QString& text, double messageId)
{
    const QString cipher = cryptTXT(text);
    return !cipher.isNull() && WSClient::call_updateTextMessage(getCurrentChat()->uid(), cipher, qint64(messageId));
}

void ChatManager::resendMessage(const Message& message)
{
    if (!message || !(message->id() < 0) || message->rawObject()["text"].toString().startsWith(TextMark::LOCAL))
        return;
    const auto id = qint64(message->id());
    // The stored text still has the address of a message to a single member.
    if (SQLite::isReady())
        return SQLite::resendMessage(id, message->chatUID());
    const QJsonObject& raw = message->rawObject();
    WSClient::call_sendTextMessage({.chatUID = message->chatUID(),
        .text = raw["address"].toString() + raw["text"].toString(),
        .existingMid = -id});
}

void ChatManager::addMessageReaction(const Message& message, const QString&, const QString& reaction)
{
    WSClient::call_addMessageReaction({{"chatUID", message->chatUID()}, {"id", message->id()}, {"reaction", reaction}});
}

void ChatManager::removeMessageReaction(const Message& message, const QString&, const QString& reaction)
{
    WSClient::call_removeMessageReaction(
        {{"chatUID", message->chatUID()}, {"id", message->id()}, {"reaction", reaction}});
}
