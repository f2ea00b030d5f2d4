/*
 * Enciphers the user's texts and changes and hands them to WSClient once the chat, its key, its
 * PIN and, where needed, the asker are known. A text that can't go yet waits in state().texts
 * under its chat; prepareTexts fetches what is missing and sendWaiting then sends or refuses the
 * whole list. A change that has to arrive stays in waitingChanges until onChanged sees it
 * confirmed or its attempts run out. onConnected takes up staff news, texts and changes again,
 * because a chat request that fails for the network calls nobody back.
 */
#include "sys/chatManager/OutgoingMessages.h"

#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/auth/inThisSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/chatManager/ChatPins.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/MessagesController.h"
#include "sys/chatManager/OpenChat.h"
#include "sys/chatManager/Strangers.h"
#include "sys/crypter/Crypter.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/php/PHP.h"
#include "sys/sqlite/SQLite.h"
#include "sys/store/KeptRecords.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/ChatRoomType.h"
#include "type/TextMark.h"
#include "utils/Convert.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"

#include <QMap>

#include <functional>
#include <vector>

namespace {
using Chat = ChatManager::Chat;
using Outgoing = ChatManager::Outgoing;
using Sending = ChatManager::Sending;

// Kept unenciphered, since the key or the PIN may be what is missing.
struct WaitingText {
    QString text {};
    Outgoing outgoing {};
};
struct ForStaff {
    int entryPoint = 0;
    QString chatUID {};
    QString text {};
};
struct OutgoingState {
    QMap<QString, std::vector<WaitingText>> texts {}; // for chats of which too little is known yet
    QMap<qint64, ForStaff> forStaff {}; // of texts that the server has not confirmed, by mid
};

constinit OfSession<OutgoingState> state;

// Nothing may leave before its chat's key is known and the PIN that this device keeps for it.
bool isReady(const ChatVO& chat) { return !chat.chatSecurityKey().isEmpty() && ChatPins::isLoaded(chat); }

// Null: there is no such chat, or no key for it. Without a connection no answer comes; the next one tries again.
void prepare(const QString& chatUID, const std::function<void(const Chat&)>& then)
{
    const auto loadPin = [then](const Chat& chat) { ChatPins::load(chat, inThisSession([=] { then(chat); })); };
    const Chat known = KnownChats::find(chatUID);
    // A known chat without a key is asked for again, as nothing could be enciphered for it.
    if (known && !known->chatSecurityKey().isEmpty())
        return loadPin(known);
    KnownChats::ask(chatUID, [=](const PHPRespond& respond, const SinceAsked& since) {
        if (respond.isNetworkError())
            return;
        const Chat chat = KnownChats::take(respond, since);
        if (chat && !chat->chatSecurityKey().isEmpty())
            loadPin(chat);
        else
            then(nullptr);
    });
}

void prepareWithAsker(const QString& chatUID, const std::function<void(const Chat&)>& then)
{
    prepare(chatUID, [=](const Chat& chat) {
        if (!chat || !OutgoingMessages::isAskerUnknown(*chat))
            return then(chat);
        // Without the question the chat is given as null, so waiting texts are refused like those
        // of a missing chat.
        ChatNeighbours::questions.ask(chat->questionID(),
            inThisSession([=](const std::shared_ptr<QuestionVO>& question) { then(question ? chat : nullptr); }));
    });
}

// Texts

Sending refuse(const Outgoing& outgoing)
{
    // notSent may run long after sendMessage has returned Waits, when sendWaiting finds no chat.
    outgoing.notSent();
    return Sending::Refused;
}

bool hasFreeSlot(const ChatVO& chat)
{
    const auto question = chat.getQuestion();
    return chat.type() != ChatRoomType::QUESTION || !question || !question->isFullForMe();
}

void tellStaff(const ForStaff& news) { WSClient::call_entryPointStart(news.entryPoint, news.chatUID, news.text); }

// Staff of an entry point read along what is said to everybody there. What is lost of the text is lost of this, too.
void tellStaff(const ChatVO& chat, const QString& text, const Outgoing& outgoing, qint64 mid)
{
    const bool isNewText = outgoing.messageId < 0 && outgoing.mark.isEmpty() && outgoing.onlyFor.isEmpty();
    // Stored before it is told, so that onConnected can repeat it until S_SETTLED removes it by
    // mid.
    if (chat.type() == ChatRoomType::COMPANY && chat.pid() > 0 && isNewText && !outgoing.doNotSend)
        tellStaff(state().forStaff[mid] = {chat.pid(), chat.uid(), text});
}

Sending send(const Chat& chat, const QString& text, const Outgoing& outgoing)
{
    if (!hasFreeSlot(*chat)) {
        DialogManager::alert({.title = Lang::textWarning, .text = Lang::questionToManyAnswers});
        return refuse(outgoing);
    }
    const QString address
        = outgoing.onlyFor.isEmpty() ? QString() : TextMark::ADDRESS + outgoing.onlyFor + TextMark::ADDRESS;
    const QString cipher = outgoing.mark + OutgoingMessages::encipher(*chat, text);
    // Until the server knows the chat it would refuse the message, and it would be lost.
    const bool staysHere = outgoing.doNotSend || chat->isLocal();
    const bool mayWait = chat->type() != ChatRoomType::QUESTION;
    const qint64 mid = outgoing.mid != 0 ? outgoing.mid : WSClient::newMid();
    // The whole text reads address, LOCAL, the outgoing mark, LOCKED and the cipher, each where it
    // applies. A local chat's text does not get LOCAL: it only waits for the server's chat, while
    // resendMessage leaves LOCAL ones alone.
    const bool isConnected = WSClient::call_sendTextMessage({
        .chatUID = chat->uid(),
        .text = address + (outgoing.doNotSend ? TextMark::LOCAL + cipher : cipher),
        .mid = mid,
        .existingMid = outgoing.messageId,
        .addLocallyOnNetworkFailed = mayWait,
        .senderId = outgoing.senderId,
        .doNotSendToWS = staysHere,
    });
    // A new text in a question's chat is not kept for later, so without a connection it fails
    // here, before staff are told or the stranger is admitted.
    if (!isConnected && !mayWait && outgoing.messageId < 0) {
        ToastMessage::display(Lang::sendMessageFail);
        return refuse(outgoing);
    }
    tellStaff(*chat, text, outgoing, mid);
    Strangers::admit(chat);
    return isConnected && !staysHere ? Sending::Left : Sending::Waits;
}

void sendWaiting(const QString& chatUID, const Chat& chat)
{
    // take empties the list first: if two fetches for this chat both answer, the second finds
    // nothing and no text goes twice. One toast stands for the whole list, but each text gets its
    // own notSent.
    const auto texts = state().texts.take(chatUID);
    if (!chat && !texts.empty())
        ToastMessage::display(Lang::sendMessageFail);
    for (const WaitingText& each : texts) {
        if (chat)
            send(chat, each.text, each.outgoing);
        else
            refuse(each.outgoing);
    }
}

void prepareTexts(const QString& chatUID)
{
    prepareWithAsker(chatUID, [=](const Chat& chat) { sendWaiting(chatUID, chat); });
}

// Changes

constexpr int mostAttempts = 20; // connections; the server does not say when it refuses one

// What the server has not confirmed, by message id: {text, mark, chatUID, attempts}
KeptRecords& changes()
{
    static auto* records = new KeptRecords("waitingChanges", KeptRecords::End::WhenSettled);
    return *records;
}

// One name for an id, whichever number type it came in: 42.0 becomes "42".
QString nameOf(double messageId) { return QString::number(Convert::toInt64(messageId)); }

bool sendNow(const ChatVO& chat, qint64 id, const QJsonObject& change, bool onlyHere = false)
{
    // Enciphered anew at each attempt, with the key and PIN that the chat has then. For an id of
    // zero or below nothing is sent.
    const QString text = OutgoingMessages::encipher(chat, change["text"].toString());
    return id > 0 && WSClient::call_updateTextMessage(chat.uid(), change["mark"].toString() + text, id, onlyHere);
}

void sendChange(const QString& id)
{
    prepare(changes().value(id)["chatUID"].toString(), [id](const Chat& chat) {
        // Read again, since a newer change may have replaced it while the chat was fetched.
        QJsonObject change = changes().value(id);
        if (change.isEmpty()) // confirmed meanwhile: it would empty the message
            return;
        // Counts from 0: twenty attempts are stored as 1 to 20, and the next call finds 20 and
        // gives up. A failed sendNow is not counted, a missing chat is.
        const int attempts = change["attempts"].toInt();
        if (attempts == mostAttempts)
            return changes().remove(id);
        // A chat may be missing for a single damaged answer: what was paid must not be offered again for that.
        if (chat && !sendNow(*chat, id.toLongLong(), change))
            return;
        change["attempts"] = attempts + 1;
        changes().set(id, change);
    });
}

void sendChanges()
{
    // A copy of the names, because sendChange may remove a record while the loop runs.
    const QStringList ids = changes().all().keys();
    for (const QString& id : ids)
        sendChange(id);
}

// True means that the change has gone out now, not that it is confirmed. One without untilItLeft
// still removes the kept change, or the next connection would put that older text back over it.
bool change(const QString& text, QLatin1String mark, const ChatManager::Change& wanted)
{
    const QString id = nameOf(wanted.messageId);
    const QJsonObject change {{"text", text}, {"mark", mark}, {"chatUID", wanted.chatUID}, {"attempts", 0}};
    // The latest change of a message holds.
    if (wanted.untilItLeft)
        changes().set(id, change);
    else
        changes().remove(id);
    const Chat chat = KnownChats::find(wanted.chatUID);
    if (!chat || !isReady(*chat)) {
        if (wanted.untilItLeft && WS::connected())
            sendChange(id);
        return false;
    }
    if (sendNow(*chat, id.toLongLong(), change))
        return true;
    // What was paid must not be offered again, though the server does not know it yet.
    if (wanted.untilItLeft)
        sendNow(*chat, id.toLongLong(), change, true);
    return false;
}

void onChanged(const QJsonObject& edit)
{
    // An edit without the nsws flag counts as confirmed, since a missing value is not equal to
    // true.
    if (edit["nsws"] != true)
        changes().remove(nameOf(Convert::toNumber(edit["id"])));
}

void onConnected()
{
    for (const ForStaff& news : std::as_const(state().forStaff))
        tellStaff(news);
    // A copy, since a known chat may be served at once and its entry taken out of the map.
    const QStringList chats = state().texts.keys();
    for (const QString& chatUID : chats)
        prepareTexts(chatUID);
    changes().whenLoaded(&sendChanges);
}
}

void OutgoingMessages::init()
{
    Auth::S_AUTHORIZED.add(+[] { changes().whenLoaded({}); }); // what was paid must not be offered again
    WS::S_CONNECTED.add(&onConnected);
    WSClient::S_CHAT_MSG_UPDATED.add(&onChanged);
    MessagesController::S_SETTLED.add(+[](qint64 mid) { state().forStaff.remove(mid); });
}

bool OutgoingMessages::isAskerUnknown(const ChatVO& chat)
{
    const bool isAboutQuestion = chat.type() == ChatRoomType::QUESTION || !chat.questionID().isEmpty();
    // For a chat that the user does not own this is false, so its texts do not wait for a
    // question.
    return isAboutQuestion && chat.isOwner(Auth::uid()) && !KnownChats::questionOf(chat);
}

void OutgoingMessages::whenReady(const QString& chatUID, const Answer<>& then)
{
    // then may run within this call, later, or not at all: a missing chat and a failed fetch are
    // both silent here. For MessagesController the message stays in its own list and is tried
    // again.
    const Chat chat = KnownChats::find(chatUID);
    if (chat && isReady(*chat) && !isAskerUnknown(*chat))
        return then();
    prepareWithAsker(chatUID, [=](const Chat& known) {
        if (known)
            then();
    });
}

QString OutgoingMessages::encipher(const ChatVO& chat, const QString& text)
{
    const QString key = chat.chatSecurityKey();
    if (key.isEmpty())
        return {};
    // The PIN is the inner layer and the chat key the outer. LOCKED is the last mark before the
    // cipher, where changeKey in OfflineChats looks for it.
    return chat.locked() ? TextMark::LOCKED + Crypter::crypt(Crypter::cryptAES(text, chat.pin()), key)
                         : Crypter::crypt(text, key);
}

QString ChatManager::cryptTXT(const QString& text)
{
    const Chat chat = getCurrentChat();
    return chat ? OutgoingMessages::encipher(*chat, text) : QString();
}

Sending ChatManager::sendMessage(const QString& text) { return sendMessage(text, Outgoing()); }

Sending ChatManager::sendMessage(const QString& text, const Outgoing& outgoing)
{
    Outgoing own = outgoing;
    if (const Chat open = getCurrentChat(); open && own.chatUID.isEmpty())
        own.chatUID = open->uid();
    if (own.chatUID.isEmpty())
        return refuse(own);
    const Chat chat = getChatByUID(own.chatUID);
    // A text joins the queue as long as others wait, even if the chat is ready by now, so a later
    // text can't overtake an earlier one.
    const bool othersWait = state().texts.contains(own.chatUID);
    if (chat && !othersWait && isReady(*chat) && !OutgoingMessages::isAskerUnknown(*chat))
        return send(chat, text, own);
    // Queued before the fetch starts, because prepareTexts may finish at once and take the list.
    state().texts[own.chatUID].push_back({text, own});
    if (!othersWait)
        prepareTexts(own.chatUID);
    return Sending::Waits;
}

Sending ChatManager::sendTetATetMessage(const QString& text, const QString& chatUID, const QString& userUID)
{
    return sendMessage(text, {.chatUID = chatUID, .onlyFor = userUID});
}

bool ChatManager::sendMessageToOtherChat(
    const QString& text, const QString& chatUID, const QString& key, bool anonymous, qint64 mid)
{
    return !key.isEmpty()
        && WSClient::call_sendQMessage(
            chatUID, Crypter::crypt(text, key.left(ChatVO::TEXT_KEY_LENGTH)), anonymous, mid);
}

bool ChatManager::isChanging(double messageId) { return changes().mayContain(nameOf(messageId)); }

bool ChatManager::updateMessage(const QString& text, const Change& wanted) { return change(text, {}, wanted); }

bool ChatManager::updateInvoce(const QString& text, const Change& wanted)
{
    // The mark is stored with the change, so a repeat after a reconnect carries it too.
    return change(text, TextMark::INVOICE, wanted);
}

bool ChatManager::updatePuzzle(const QString& text, const Change& wanted) { return updateInvoce(text, wanted); }

void ChatManager::resendMessage(const Message& message)
{
    if (!message || !(message->id() < 0) || message->rawObject()["text"].toString().startsWith(TextMark::LOCAL))
        return;
    // The stored text still has the address of a message to a single member.
    if (SQLite::isReady())
        return SQLite::resendMessage(qint64(message->id()));
    // Without the database the message is rebuilt: its address is kept apart and must stand in
    // front again, and id -57 goes out under mid 57.
    const QJsonObject& raw = message->rawObject();
    MessagesController::sendTextMessages(message->chatUID(),
        {QJsonObject {{"text", raw["address"].toString() + raw["text"].toString()}, {"mid", -message->id()}}});
}
