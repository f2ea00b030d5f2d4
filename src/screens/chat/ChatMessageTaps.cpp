/*
 * Turns a tap on a row of the message list into one action, picked by the hit zone that the row
 * recorded. onTap sorts out taps that must not count and packs the rest into a Tap; act then finds
 * the handler for the zone in a table. Handlers read content such as pictures, videos and invoices
 * from tap.shown, but ids and ownership from tap.message, which differs from it when a message is
 * forwarded. A handler that returns true lets onTap flip the row's time and redraw it, while false
 * leaves the row alone. A long press skips all this and goes to the menu.
 */
#include "screens/chat/ChatMessageTaps.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/ChatMessageInvoiceData.h"
#include "data/ChatSystemMessageData.h"
#include "data/GiftData.h"
#include "data/screenAction/customActions/CallGetEuroAction.h"
#include "data/screenAction/customActions/RemoveImageAction.h"
#include "gui/lightbox/LightBox.h"
#include "gui/list/List.h"
#include "gui/puzzle/Puzzle.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "screens/chat/ChatMessageMenu.h"
#include "screens/chat/ChatVoices.h"
#include "screens/chat/IChatHost.h"
#include "screens/chat/MessageLinks.h"
#include "sys/Gifts.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/nativeExtensionController/NativeExtensionController.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/payments/PaidMessage.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/advancedPayments/vo/PayTaskVO.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/usersManager/showProfile.h"
#include "sys/usersManager/whenKnown.h"
#include "sys/video/VideoUploader.h"
#include "sys/ws/WSClient.h"
#include "type/ChatMessageReactionType.h"
#include "type/ChatMessageType.h"
#include "type/ChatRoomType.h"
#include "type/HitZoneType.h"
#include "type/InvoiceStatus.h"
#include "type/Screens.h"
#include "utils/Convert.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/chat/NewsMessageVO.h"
#include "vo/chat/PuzzleMessageVO.h"
#include "vo/chat/VideoMessageVO.h"
#include "vo/screen/PaymentsScreenData.h"

namespace {
using Message = std::shared_ptr<ChatMessageVO>;
using Payload = ChatSystemMsgVO;

// The file type alone is not enough, the video object must be there as well. Callers that pass
// this test may therefore use videoVO() without checking the payload again.
bool isVideo(const ChatMessageVO& message)
{
    const auto& payload = message.systemMessageVO();
    return payload && payload->fileType() == QLatin1String(Payload::FILETYPE_VIDEO) && payload->videoVO();
}

// Null for a message without a payload as well as for a payload without an invoice, so one check
// in the caller covers both.
std::shared_ptr<ChatMessageInvoiceData> invoiceOf(const ChatMessageVO& message)
{
    return message.systemMessageVO() ? message.systemMessageVO()->invoiceVO() : nullptr;
}

// The partner must see it, too: the card follows the change that comes back from the server.
void setInvoiceStatus(const ChatMessageVO& message, const ChatMessageInvoiceData& invoice, int status)
{
    // If a transaction already belongs to this message, InvoiceManager takes over and the status
    // given here is not used.
    if (InvoiceManager::hasTransactionWithChatMessageID(message.id()))
        return InvoiceManager::tellTransaction(message.id());
    // The new status goes into a separate object, so the invoice in the list keeps its old one
    // until the change comes back, and also when the update can't be sent.
    const auto changed = ChatMessageInvoiceData::create(invoice);
    changed->status = status;
    if (!ChatManager::updateInvoce(changed->toJsonString(), {.messageId = message.id(), .chatUID = message.chatUID()}))
        ToastMessage::display(Lang::sendMessageFail);
}

// They begin with who pays the reward.
void showRules()
{
    const auto chat = ChatManager::getCurrentChat();
    // Without an open chat nobody counts as a paying author, so the second text is shown.
    const bool isAuthorPaying = chat && QuestionsManager::isPaying(chat->ownerUID());
    DialogManager::showRavloRules(Lang::textRules, isAuthorPaying ? Lang::questionInfoUser : Lang::questionInfoMorvane);
}

// The names are easily mixed up: the invoice's fromUserUID is the one who asked for the money, so
// it becomes the task's to_uid, while from_uid is the current user, who pays.
void pay(const Message& message, const ChatMessageInvoiceData& invoice)
{
    if (InvoiceManager::isProcessingInvoice()) // the bank was asked for its payee twice
        return;
    const auto task = make<PayTaskVO>(PayTaskVO::TASK_TYPE_PAY_INVOICE_BY_UID);
    task->amount = invoice.amount;
    task->currency = invoice.currency;
    task->messageText = invoice.message;
    task->from_uid = Auth::uid();
    task->to_uid = invoice.fromUserUID;
    task->destinationUserName = invoice.payeeIn(message->chatUID());
    task->messageVO = message;
    InvoiceManager::preProcessInvoce(task);
}

// Without a payload this is a default QSize, whose sides are -1 each. It is thus invalid, and not
// a picture of 0 by 0.
QSize pictureSizeOf(const ChatMessageVO& message)
{
    const auto& payload = message.systemMessageVO();
    return payload ? QSize(payload->originalImageWidth(), payload->originalImageHeight()) : QSize();
}

// Null for who has no profile to show.
std::shared_ptr<UserVO> profileOf(const ChatMessageVO& message)
{
    const auto& payload = message.systemMessageVO();
    // For a paid tip the person to show is the one named by the gift, not the sender of the
    // message.
    const bool isWinner = payload && payload->method() == QLatin1String(Payload::METHOD_TIPS_PAID) && payload->giftVO();
    const auto person = isWinner ? payload->giftVO()->user : message.userVO();
    const auto chat = ChatManager::getCurrentChat();
    // Secret mode is looked up in the open chat. Without a chat, or for somebody who is no member
    // of it, member is null and this test hides nobody.
    const auto member = person && chat ? chat->getUser(person->uid()) : nullptr;
    // The test for null must stay first, because the ones after it read person. The last one
    // respects a winner who received the gift in secret.
    const bool isHidden = !person || person->type() == QLatin1String(UserVO::TYPE_BOT) || person->uid() == Auth::uid()
        || person->uid() == Config::SERVICE_INFO_USER_UID() || (member && member->secretMode())
        || (isWinner && payload->giftVO()->recieverSecret);
    return isHidden ? nullptr : person;
}
}

// act takes the entry whose name equals the zone's type. Two names may share a handler, as
// retrying and accepting an invoice both start a payment. A zone that is missing here is no error:
// the tap then only flips the time.
const ChatMessageTaps::Zone ChatMessageTaps::zones[] = {
    {HitZoneType::BALLOON, &ChatMessageTaps::onBubble},
    {HitZoneType::AVATAR, &ChatMessageTaps::onAvatar},
    {HitZoneType::BOT_MENU_ACTION, &ChatMessageTaps::onBotMenu},
    {HitZoneType::SHOW_GIFT_INFO, &ChatMessageTaps::onGift},
    {HitZoneType::OPEN_NEWS, &ChatMessageTaps::onNews},
    {HitZoneType::PLAY_SOUND, &ChatMessageTaps::onSound},
    {HitZoneType::SWITCH_SOUND_SPEAKER, &ChatMessageTaps::onSpeaker},
    {HitZoneType::INVOICE_CANCELLED, &ChatMessageTaps::onInvoiceCancel},
    {HitZoneType::INVOICE_REJECT, &ChatMessageTaps::onInvoiceReject},
    {HitZoneType::INVOICE_RETRY, &ChatMessageTaps::onInvoicePay},
    {HitZoneType::INVOICE_ACCEPT, &ChatMessageTaps::onInvoicePay},
    {HitZoneType::CANCEL, &ChatMessageTaps::onVideoCancel},
    {HitZoneType::RESEND, &ChatMessageTaps::onVideoResend},
    {HitZoneType::SAVE, &ChatMessageTaps::onVideoSave},
    {HitZoneType::ADD_REACTION_LIKE, &ChatMessageTaps::onLike},
    {HitZoneType::REMOVE_REACTION_LIKE, &ChatMessageTaps::onUnlike},
    {HitZoneType::SHOW_REACTIONS, &ChatMessageTaps::onReactions},
};

void ChatMessageTaps::construct()
{
    // The menu is made before the list's signals are followed, as onHold uses it without checking
    // for null.
    m_menu = make<ChatMessageMenu>(m_host);
    m_list->S_ITEM_TAP.add(bind<&ChatMessageTaps::onTap>(this));
    m_list->S_ITEM_HOLD.add(bind<&ChatMessageTaps::onHold>(this));
}

void ChatMessageTaps::onTap(const std::shared_ptr<Object>& record, int index)
{
    const auto message = std::dynamic_pointer_cast<ChatMessageVO>(record);
    const auto row = m_list->getItemByNum(index);
    // The record may be something other than a message, which makes the cast give null, and the
    // row may be gone by now. While the user is typing, a tap is not meant for the message either.
    if (!message || message->isDisposed() || !row || m_host.isTypedInto())
        return;
    // This must come before the general test for an action below, which would catch the same
    // message and show the info instead of the rules.
    if (std::dynamic_pointer_cast<CallGetEuroAction>(message->action))
        return showRules();
    if (message->action || message->typeEnum() == ChatMessageType::COMPLAIN)
        return m_host.showInfo();
    const auto& payload = message->systemMessageVO();
    const Message forwarded = payload ? payload->forwardVO() : nullptr;
    // A row that recorded no hit gives a default HitZoneData, so act and its handlers need not
    // deal with a missing zone.
    if (!act({message, forwarded ? forwarded : message, row->getLastHitZoneObject().value_or(HitZoneData())}))
        return;
    // Whether the time is shown is kept in the row, not in the message. The width stays the same,
    // the redraw only makes the change visible.
    row->drawTime = !row->drawTime;
    row->draw(row->width());
}

void ChatMessageTaps::onHold(const std::shared_ptr<Object>& record)
{
    // The guards are those of onTap, except that no row is needed. The menu gets the held message
    // itself, even if it forwards another one.
    const auto message = std::dynamic_pointer_cast<ChatMessageVO>(record);
    if (message && !message->isDisposed() && !m_host.isTypedInto())
        m_menu->open(message);
}

bool ChatMessageTaps::act(const Tap& tap)
{
    const QLatin1String button(HitZoneType::SYSTEM_MESSAGE_INDEX_);
    if (tap.message->systemMessage && tap.zone.type.startsWith(button)) {
        // The buttons of a system message carry their index behind a common prefix, which is why
        // they can't stand in the table. If 2 follows the prefix, buttons[2] runs. An index past
        // the end or a button without an action does nothing, but the tap still ends here.
        const auto index = std::size_t(tap.zone.type.mid(button.size()).toUInt());
        // Taken by value, so the list can't change under the action that is being run from it.
        const auto buttons = tap.message->systemMessage->buttons;
        if (index < buttons.size() && buttons[index]->action)
            buttons[index]->action->execute();
        return false;
    }
    for (const Zone& zone : zones)
        if (tap.zone.type == QLatin1String(zone.name))
            return (this->*zone.handler)(tap);
    return true;
}

// --- Bubbles ---

bool ChatMessageTaps::onBubble(const Tap& tap)
{
    // The first branch that fits wins, so their order matters. The pin comes before any content,
    // and the sale before the plain picture: somebody else's unpaid puzzle has a picture URL too
    // and would otherwise be shown for free. Once isPaid is set, the same message falls through to
    // showPicture, and its sender gets there from the start.
    const ChatMessageVO& shown = *tap.shown;
    const auto& payload = shown.systemMessageVO();
    const auto puzzle = payload ? payload->puzzleVO() : nullptr;
    const bool isForSale = puzzle && !puzzle->isPaid && !tap.message->isOwn();
    if (tap.message->paranoic() && tap.message->crypted())
        m_host.askForPin();
    else if (isVideo(shown))
        NativeExtensionController::showVideo(payload->videoVO(), m_host.getTitleValue());
    else if (isForSale)
        sellPicture(tap);
    else if (!shown.imageURLWithKey().isEmpty())
        showPicture(tap);
    else if (!shown.linksArray().empty())
        MessageLinks::open(shown.linksArray());
    else if (payload && payload->newsVO())
        showNews(tap);
    // A bubble flips the time whatever else it has opened, even if no branch did anything.
    return true;
}

void ChatMessageTaps::showPicture(const Tap& tap)
{
    LightBox::Item item {
        .url = tap.shown->imageURLWithKey(),
        .crypt = true,
        .size = pictureSizeOf(*tap.shown),
        .smallPreview = tap.shown->imageThumbURLWithKey(),
    };
    // Ownership and the time left for changes are those of the message in this chat, not of the
    // one it forwards.
    if (tap.message->isOwn() && ChatMessageMenu::isInEditWindow(*tap.message))
        item.imageActions.push_back(make<RemoveImageAction>(*tap.message));
    // show names the picture by its URL, so the item has to be added, complete with its actions,
    // before that call.
    LightBox::disposeVOs();
    LightBox::add(item);
    LightBox::show(item.url, m_host.getTitleValue(), true);
    watchOpenPicture(tap, item.url);
}

// Remembers which message the open picture came with, for onRemoved. There is room for one pair
// only, so the next picture replaces it. The id is that of the tapped message: if a forwarding
// message is removed, its picture goes, although the URL came from the forwarded one.
void ChatMessageTaps::watchOpenPicture(const Tap& tap, const QString& url)
{
    m_openMessage = tap.message->id();
    m_openPicture = url;
    WSClient::S_CHAT_MSG_REMOVED.add(bind<&ChatMessageTaps::onRemoved>(this));
}

// Who took it back wants nobody to look at it any more, or to save it.
void ChatMessageTaps::onRemoved(const QJsonObject& removal)
{
    // The id comes as a JSON value and is made a number first, to be compared with the one kept.
    // Removals of other messages leave the viewer alone.
    if (Convert::toNumber(removal["id"]) == m_openMessage)
        LightBox::remove(m_openPicture);
}

// Only for messages in which onBubble has found a puzzle: neither the payload nor the puzzle is
// checked again here.
void ChatMessageTaps::sellPicture(const Tap& tap)
{
    const auto puzzle = tap.shown->systemMessageVO()->puzzleVO();
    const auto task = make<PayTaskVO>(PayTaskVO::TASK_TYPE_PAY_PUZZLE_BY_UID);
    task->customDialogTitle = Lang::buyImageDialogTitle;
    task->amount = puzzle->amount;
    task->currency = puzzle->currency;
    // The payment's text carries the message id at its end, so for message 512 it ends in
    // "pzl:512".
    task->messageText = Lang::puzzleImage + QStringLiteral(" pzl:") + Convert::numberText(tap.message->id());
    task->from_uid = Auth::uid();
    task->to_uid = tap.message->userUID();
    task->messageVO = tap.message;
    Puzzle::openPuzzle();
    Puzzle::add({
        .task = task,
        .url = tap.shown->imageURLWithKey(),
        .crypt = true,
        .size = pictureSizeOf(*tap.shown),
        .name = m_host.getTitleValue(),
        .smallPreview = tap.shown->imageThumbURLWithKey(),
    });
}

// Relies on onBubble having found the news. Without a full picture there is nothing for the
// viewer, so the link opens at once. With both, the picture is shown and the viewer offers the
// link.
void ChatMessageTaps::showNews(const Tap& tap)
{
    const auto news = tap.shown->systemMessageVO()->newsVO();
    if (news->original.isEmpty())
        return MessageLinks::open(news->link);
    LightBox::disposeVOs();
    LightBox::add({.url = news->original, .smallPreview = news->image});
    LightBox::show(news->original, news->title, true);
    watchOpenPicture(tap, news->original);
    if (!news->link.isEmpty())
        LightBox::showLink(news->link, Lang::openInInstagram);
}

bool ChatMessageTaps::onNews(const Tap& tap)
{
    // This zone goes straight to the link, whereas a tap on the bubble prefers the picture. News
    // without a link only flips the time.
    const auto& payload = tap.shown->systemMessageVO();
    if (const auto news = payload ? payload->newsVO() : nullptr; news && !news->link.isEmpty())
        Application::openLink(news->link);
    return true;
}

// --- People ---

bool ChatMessageTaps::onAvatar(const Tap& tap)
{
    const ChatMessageVO& message = *tap.message;
    const auto chat = ChatManager::getCurrentChat();
    if (!chat)
        return false;
    // A bot is asked for its menu instead of showing a profile: for one displayed as "Helper" the
    // text sent is "bot:helper menu". As this comes before the test for a company chat, bots
    // answer there as well.
    if (const auto& sender = message.userVO(); sender && sender->type() == QLatin1String(UserVO::TYPE_BOT)) {
        const QString question = "bot:" + sender->getDisplayName().toLower() + " menu";
        ChatManager::sendTetATetMessage(question, chat->uid(), sender->uid());
        return false;
    }
    // In a company chat nobody's profile opens. Elsewhere profileOf decides, and its null ends the
    // tap without touching the row.
    const auto person = chat->type() == ChatRoomType::COMPANY ? nullptr : profileOf(message);
    if (!person)
        return false;
    showProfile(person);
    return true;
}

bool ChatMessageTaps::onBotMenu(const Tap& tap)
{
    // A payload would count as the user's own, which may name files of this device.
    if (!tap.zone.action.isEmpty() && Payload::read(tap.zone.action).isEmpty())
        ChatManager::sendTetATetMessage(tap.zone.action, tap.message->chatUID(), tap.message->userUID());
    return true;
}

// --- Money ---

bool ChatMessageTaps::onGift(const Tap& tap)
{
    const auto& payload = tap.shown->systemMessageVO();
    const auto gift = payload ? payload->giftVO() : nullptr;
    // The same gift leads to two places: its sender sees the details, anybody else is taken to the
    // payments screen.
    if (gift && tap.message->isOwn()) {
        Gifts::showGiftInfo(gift);
    } else if (gift) {
        const auto data = make<PaymentsScreenData>();
        data->destinationAPI = PayAPIManager::getMainAPI();
        MobileGui::changeMainScreen(Screens::PaymentsScreen, data);
    }
    return false;
}

// Cancelling and rejecting take the same way through setInvoiceStatus and differ only in the
// status. The invoice is read from the shown message, but the update is addressed with the id and
// chat of the tapped one.
bool ChatMessageTaps::onInvoiceCancel(const Tap& tap)
{
    if (const auto invoice = invoiceOf(*tap.shown))
        setInvoiceStatus(*tap.message, *invoice, InvoiceStatus::CANCELLED);
    return false;
}

bool ChatMessageTaps::onInvoiceReject(const Tap& tap)
{
    if (const auto invoice = invoiceOf(*tap.shown))
        setInvoiceStatus(*tap.message, *invoice, InvoiceStatus::REJECTED);
    return false;
}

bool ChatMessageTaps::onInvoicePay(const Tap& tap)
{
    const auto given = invoiceOf(*tap.shown);
    // Nobody is to pay himself. Two tests are needed, since the invoice may name no issuer, and
    // then only the ownership of the message tells.
    if (!given || given->fromUserUID == Auth::uid() || tap.message->isOwn())
        return false;
    // A separate object again: a missing payee is filled in with the sender of the message, and
    // the message's own invoice stays as it was.
    const auto invoice = ChatMessageInvoiceData::create(*given);
    if (invoice->fromUserUID.isEmpty())
        invoice->fromUserUID = tap.message->userUID();
    // The state of the message is noted at the tap and compared when the payment is about to
    // start, which may be later if the payee has to be looked up first. If the message has changed
    // in between, nothing is paid.
    const Callback<> payIt = bound(this, [message = tap.message, invoice, asked = PaidMessage::of(*tap.message)] {
        if (!asked.hasChanged())
            pay(message, *invoice);
    });
    const auto chat = ChatManager::getCurrentChat();
    // A member of the open chat is known already, so the payment starts at once. Anybody else is
    // fetched first.
    if (chat && chat->getUser(invoice->fromUserUID))
        payIt();
    else
        whenKnown(invoice->fromUserUID, [payIt] { payIt(); });
    return false;
}

// --- Voices and videos ---

bool ChatMessageTaps::onSound(const Tap& tap)
{
    // Like the other controls inside a row, this returns false, so using it doesn't make the time
    // come and go.
    m_voices->play(tap.message);
    return false;
}

bool ChatMessageTaps::onSpeaker(const Tap& tap)
{
    m_voices->switchSpeaker(tap.message);
    return false;
}

bool ChatMessageTaps::onVideoCancel(const Tap& tap)
{
    // The upload is found by the id of the message in this chat, even where the video belongs to a
    // forwarded one.
    if (isVideo(*tap.shown))
        VideoUploader::cancelUploadVideo(tap.message->id());
    return false;
}

bool ChatMessageTaps::onVideoResend(const Tap& tap)
{
    if (isVideo(*tap.shown))
        VideoUploader::resendVideo(tap.message);
    return false;
}

bool ChatMessageTaps::onVideoSave(const Tap& tap)
{
    if (isVideo(*tap.shown)) {
        // isVideo has made sure of both the payload and the video that are used here.
        NativeExtensionController::saveVideo(tap.shown->systemMessageVO()->videoVO());
        m_list->updateItem(tap.message);
    }
    return false;
}

// --- Likes ---

bool ChatMessageTaps::onLike(const Tap& tap)
{
    // The like goes to the tapped message, not to the one it forwards. onUnlike has to name the
    // same user and the same reaction to take it back.
    ChatManager::addMessageReaction(tap.message, Auth::uid(), ChatMessageReactionType::LIKE);
    return false;
}

bool ChatMessageTaps::onUnlike(const Tap& tap)
{
    ChatManager::removeMessageReaction(tap.message, Auth::uid(), ChatMessageReactionType::LIKE);
    return false;
}

bool ChatMessageTaps::onReactions(const Tap&)
{
    const auto chat = ChatManager::getCurrentChat();
    // Top likes exist only for a chat that belongs to a question. In any other chat the tap does
    // nothing.
    if (chat && !chat->questionID().isEmpty())
        DialogManager::showQuestionsReactionsDialog(Lang::topLikes, chat->questionID(), chat->uid());
    return false;
}
