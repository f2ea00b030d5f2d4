/*
 * Runs the composer of the open chat: decides whether it is shown, takes what the user types or
 * says, and sends it as a new message or as a change to an old one. activate hands onSend to the
 * composer, whose result tells it whether the message went out. While m_editedId is not 0, a
 * message is being edited and m_draft keeps what had been typed before; edit sets both, endEdit
 * clears both. Text that could not be sent returns through putBack, either from the failed sending
 * or from the signal of a refusal.
 */
#include "screens/chat/ChatSender.h"

#include "Config.h"
#include "gui/lightbox/LightBox.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "platform/Stage.h"
#include "screens/chat/IChatHost.h"
#include "sys/auth/Auth.h"
#include "sys/callManager/CallManager.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/IncomingMessages.h"
#include "sys/chatManager/OpenChat.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/ws/WSClient.h"
#include "type/ChatRoomType.h"
#include "type/ErrorCode.h"
#include "utils/joinedLines.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/screen/ChatScreenData.h"

namespace {
struct Refusal {
    const char* code;
    const LangText& text;
};

// A code that isn't listed raises no toast from here. Two codes may share a text, as both for
// missing rights in a channel do.
constexpr Refusal refusals[] {
    {ErrorCode::YOU_BLOCKED_IN_CHAT, Lang::youBeenBlocked},
    {ErrorCode::NO_FREE_SLOTS_IN_QUESTION, Lang::questionToManyAnswers},
    {ErrorCode::QUESTION_CLOSED, Lang::questionAlreadyClosed},
    {ErrorCode::NO_RIGHTS_SEND_IN_CHANNEL, Lang::cantWriteInChat},
    {ErrorCode::NO_RIGHTS_SEND_IN_CHANNEL_BLOCKED, Lang::cantWriteInChat},
    {ErrorCode::YOU_BANNED, Lang::youWereBanned},
};

bool mayWriteInChannel(const ChatVO& channel)
{
    // A resolved question is closed to everybody but its author, whatever the mode. After that the
    // mode decides: moderated lets moderators and the owner write, owner mode only the owner, and
    // any other mode everybody.
    const auto question = channel.getQuestion();
    if (question && !question->isMine() && question->status() == "resolved")
        return false;
    const QString& mode = channel.settings.mode;
    if (mode == ChatSettingsRemote::MODE_MODERATED)
        return channel.isModerator(Auth::uid()) || channel.isOwner(Auth::uid());
    return mode != ChatSettingsRemote::MODE_OWNER || channel.isOwner(Auth::uid());
}
}

void ChatSender::construct()
{
    m_input = IChatInput::ofThisPhone();
    WSClient::S_MSG_ADD_ERROR.add(bind<&ChatSender::onRefused>(this));
    IncomingMessages::S_TEXT_REFUSED.add(bind<&ChatSender::onTextRefused>(this));
}

// --- The composer ---

int ChatSender::top() const { return int(checkWritingAvaliablity() ? m_input->y() : Stage::current()->height()); }

void ChatSender::moveToBottom() { m_input->moveTo(int(Stage::current()->height()) - m_input->barHeight()); }

bool ChatSender::checkWritingAvaliablity()
{
    const auto chat = ChatManager::getCurrentChat();
    // With no chat yet the answer is yes, so the composer can already be there while the chat
    // opens. onSend turns messages down until it exists.
    if (!chat)
        return true;
    return !Auth::isBanned(chat->uid()) && (chat->type() != ChatRoomType::CHANNEL || mayWriteInChannel(*chat));
}

bool ChatSender::offersPayments() const
{
    // An open chat decides by its own type. Before it exists, the data of the screen has to do,
    // and with neither no payments are offered.
    if (const auto chat = ChatManager::getCurrentChat()) {
        const bool hasMany = chat->type() == ChatRoomType::GROUP || chat->type() == ChatRoomType::COMPANY
            || chat->type() == ChatRoomType::CHANNEL;
        return !hasMany && !chat->isNotebook();
    }
    const auto data = m_host.chatData();
    const bool isToNotebook
        = data && data->type == ChatScreenType::User && data->usersUIDs.value(0) == Config::NOTEBOOK_USER_UID();
    return data && data->type != ChatScreenType::Company && !isToNotebook;
}

void ChatSender::updateChatInput()
{
    const bool mayWrite = checkWritingAvaliablity();
    // An iPhone's composer lies above everything else.
    const bool isCovered = InvoiceManager::isProcessingInvoice() || LightBox::isShowing()
        || (Config::PLATFORM_APPLE() && (!m_host.isActive() || CallManager::isInPhoneViews()));
    if (isCovered && Config::PLATFORM_APPLE())
        m_input->hide();
    // On other phones a covered composer stays as it is. In both cases the layout is left alone
    // until a later call finds nothing in the way.
    if (isCovered)
        return;
    if (mayWrite) {
        // The buttons are set each time, because the answer may change once the chat is open,
        // while show is only for a composer that isn't there yet.
        m_input->initButtons(offersPayments());
        if (!m_input->isShown())
            m_input->show(Lang::typeMessage);
        if (m_host.isActive())
            m_input->activate();
    } else {
        m_input->hide();
        m_input->hideBackground();
    }
    m_host.layOut();
}

void ChatSender::activate()
{
    // The composer gets a weak pointer, so its callback doesn't keep the sender alive. Once the
    // sender is gone, the answer is false, as for a message that wasn't sent.
    m_input->setCallBack([self = weak_from_this()](const IChatInput::Message& message) {
        const auto sender = std::static_pointer_cast<ChatSender>(self.lock());
        return sender && sender->onSend(message);
    });
    updateChatInput();
}

void ChatSender::deactivate()
{
    if (Config::PLATFORM_APPLE()) {
        m_input->hide();
        return;
    }
    m_input->setCallBack(nullptr);
    m_input->deactivate();
}

void ChatSender::dispose() { m_input->dispose(); }

// --- Sending ---

bool ChatSender::onSend(const IChatInput::Message& message)
{
    const auto chat = ChatManager::getCurrentChat();
    if (!chat) { // it is still being opened, or the server refuses it
        ToastMessage::display(Lang::sendMessageFail);
        return false;
    }
    // A voice message has no text to measure and is never an edit, so it leaves first. An edit
    // under way stays open.
    if (message.voice) {
        ChatManager::sendVoice(message.voice);
        return true;
    }
    // size() counts UTF-16 units, so many emoji take two or more of the allowed length.
    const auto length = message.text.size();
    if (length > MAX_MESSAGE_LENGHT) {
        DialogManager::alert({.text = Lang::textMessageIsTooLong + QString::number(MAX_MESSAGE_LENGHT)
                + Lang::textCurrentMessageLength + QString::number(length)});
        return false;
    }
    // A text that holds a payload goes out as a message of its own even during an edit, which
    // stays open.
    const bool isEdit = m_editedId != 0 && !ChatSystemMsgVO::isIn(message.text);
    return isEdit ? sendEdit(*chat, message.text) : sendText(message.text);
}

bool ChatSender::sendText(const QString& text)
{
    ChatManager::Outgoing outgoing;
    // A payload gets no way back, so it never ends up in the composer as if the user had typed it.
    if (!ChatSystemMsgVO::isIn(text))
        outgoing.notSent = [self = weak_from_this(), chat = ChatManager::getCurrentChat(), text] {
            if (const auto sender = std::static_pointer_cast<ChatSender>(self.lock()))
                sender->putBack(text);
            else // it waits for him in the chat that he has left
                chat->draft = joinedLines(text, chat->draft);
        };
    // If notSent is called before sendMessage has returned, putBack ignores it: the result below
    // already tells the composer, and the text would otherwise come back twice.
    m_isSending = true;
    const auto sending = ChatManager::sendMessage(text, outgoing);
    m_isSending = false;
    return sending != ChatManager::Sending::Refused;
}

void ChatSender::edit(const ChatMessageVO& message)
{
    // Read before m_editedId changes. If the user typed "hello" and then edits message 5 and right
    // after it message 6, typedText still gives "hello" and not the text of message 5.
    m_draft = typedText();
    m_editedId = message.id();
    m_input->setValue(message.text());
    m_input->takeFocus();
}

QString ChatSender::typedText() const { return m_editedId == 0 ? m_input->value() : m_draft; }

bool ChatSender::sendEdit(const ChatVO& chat, const QString& text)
{
    // Who has removed the message meanwhile writes a new one. Older ones may just not be loaded any more.
    const auto oldest = chat.oldestReceived();
    // Say the oldest received message is 100. If 150 isn't found, it was removed and the text
    // becomes a new message; if 50 isn't found, it may just not be loaded, so the edit is still
    // sent. With nothing received at all, the message counts as removed.
    if (!chat.getMessageById(m_editedId) && (!oldest || m_editedId > oldest->id())) {
        // The edit ends first, so a text that then fails to be sent goes back to the composer and
        // not into m_draft.
        endEdit();
        return sendText(text);
    }
    const bool hasLeft = ChatManager::updateMessage(text, {.messageId = m_editedId, .chatUID = chat.uid()});
    // If the change can't be sent, the edit stays open and the user can try again.
    if (hasLeft)
        endEdit();
    else
        ToastMessage::display(Lang::sendMessageFail);
    return hasLeft;
}

void ChatSender::endEdit()
{
    m_editedId = 0;
    // The composer empties itself first.
    if (const QString draft = std::exchange(m_draft, {}); !draft.isEmpty())
        Delayed::frames(1, bound(this, [this, draft] { m_input->putBack(draft); }));
}

void ChatSender::putBack(const QString& text)
{
    if (m_isSending)
        return;
    if (m_editedId != 0) // it is no part of the message that is being edited
        m_draft = joinedLines(text, m_draft);
    else if (m_input->isShown())
        m_input->putBack(text);
    else // he may no longer write here
        m_input->restore(text);
}

void ChatSender::onRefused(const QString& errorCode)
{
    for (const Refusal& refusal : refusals)
        if (errorCode == QLatin1String(refusal.code))
            ToastMessage::display(refusal.text);
}

void ChatSender::onTextRefused(const QString& chatUID)
{
    // The refused text waits in the chat's draft. It is taken out as it is put back, so it can't
    // return a second time. For a chat that isn't open, the draft stays where it is.
    if (OpenChat::is(chatUID))
        putBack(std::exchange(ChatManager::getCurrentChat()->draft, {}));
}
