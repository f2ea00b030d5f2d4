/*
 * Carries a message into another chat in two steps, with `waiting` between them. The first keeps a
 * decrypted clone and lets the user choose an addressee, whose chat screen is then opened. The
 * second must run when the target is the current chat: it takes the clone out and sends it as an
 * invoice, a picture or a text. A text is encrypted anew with the target's key, while a picture is
 * copied by the server, which is given the keys of both chats.
 */
#include "sys/chatManager/ForwardingManager.h"

#include "MobileGui.h"
#include "data/ChatMessageInvoiceData.h"
#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/chatManager/Attachments.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/crypter/Crypter.h"
#include "sys/imageManager/ImageUploader.h"
#include "sys/php/PHP.h"
#include "sys/toastMessage/ToastMessage.h"
#include "type/Screens.h"
#include "utils/Convert.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/screen/ChatScreenData.h"

namespace {
using Chat = ChatManager::Chat;
using Message = ChatManager::Message;

// One message at most, null when none waits; choosing another replaces it.
constinit OfSession<Message> waiting;

void onChosen(const ChatNeighbours::Addressee& addressee, const std::shared_ptr<ScreenData>& backData)
{
    // No chat and no users means that nobody was chosen. Were the message kept, it would go to
    // whichever chat is forwarded to next.
    if (addressee.chatUID.isEmpty() && addressee.userUIDs.isEmpty())
        return ForwardingManager::clearForwardingMessage();
    const auto data = make<ChatScreenData>();
    // A chat uid decides over user uids; these only count when there is no chat yet.
    data->type = addressee.chatUID.isEmpty() ? ChatScreenType::User : ChatScreenType::Chat;
    data->chatUID = addressee.chatUID;
    data->usersUIDs = addressee.userUIDs;
    data->backScreen = &Screens::ChatScreen;
    data->backScreenData = backData;
    MobileGui::showChatScreen(data);
}

// Texts, stickers with their marker

bool isWriterHidden(const ChatMessageVO& message)
{
    const Chat from = ChatManager::getChatByUID(message.chatUID());
    const auto writer = from ? from->getUser(message.userUID()) : nullptr;
    // If the source chat is unknown or no longer has the writer, the name alone decides.
    return message.name().isEmpty() || (writer && writer->secretMode());
}

void forwardText(const ChatMessageVO& message, const ChatVO& to)
{
    const QString cipher = Crypter::crypt(message.unparsedText(), to.chatSecurityKey());
    // For a hidden writer the name stays empty and `user_uid` is left out altogether; the time is
    // sent in either case.
    QJsonObject original {{"text", cipher}, {"created", message.created()}, {"user_name", ""}};
    if (!isWriterHidden(message)) {
        original["user_name"] = message.name();
        original["user_uid"] = message.userUID();
    }
    ChatManager::sendMessage(ChatSystemMsgVO::write({{"type", ChatSystemMsgVO::TYPE_FORWARDED},
                                 {"title", "forwardedMessage"}, {"text", "fwd"}, {"additionalData", original}}),
        {.chatUID = to.uid()});
}

void onPicture(const Message& message, const QString& toUID, const PHPRespond& respond)
{
    // An answer without a uid counts as a failure even if it has no error, since there would be no
    // picture to point to.
    const QString uid = Convert::toText(respond.data["uid"]);
    if (respond.error || uid.isEmpty()) {
        ToastMessage::display(Lang::sendMessageFail);
        return;
    }
    const auto& picture = *message->systemMessageVO();
    Attachments::sendPicture(toUID,
        {{"uid", uid}, {"name", ChatSystemMsgVO::read(message->unparsedText())["title"]},
            {"width", picture.originalImageWidth()}, {"height", picture.originalImageHeight()}},
        {Convert::numberText(message->created()), message->name()});
}

// The message must have a payload: the caller comes here only after isPicture() has seen it.
void forwardPicture(const Message& message, const ChatVO& to)
{
    // The key of the source chat is needed for the copy, so without that chat the picture can't be
    // forwarded.
    const Chat from = ChatManager::getChatByUID(message->chatUID());
    if (!from) {
        ToastMessage::display(Lang::sendMessageFail);
        return;
    }
    // The source key stands first, the target key second.
    const QString keys = Crypter::crypt(from->chatSecurityKey() + '~' + to.chatSecurityKey(), Auth::key());
    const QString uid = message->systemMessageVO()->imageUID();
    // The server copies what it has by then.
    ImageUploader::whenStored(uid, [=, toUID = to.uid()] {
        // This may run long after forwardPicture() has returned. So the lambda holds the message
        // itself, which `waiting` no longer does, and the uid of the target instead of the
        // reference `to`.
        PHP::files_forwardImage([=](const PHPRespond& respond) { onPicture(message, toUID, respond); }, uid, keys,
            toUID, message->rawObject());
    });
}

void forwardInvoice(const ChatMessageVO& message, const ChatVO& to)
{
    const auto invoice = ChatMessageInvoiceData::createFromObject(message.systemMessageVO()->invoiceVO()->getData());
    // The invoice names the user who forwards it, not the writer of the message.
    invoice->forwardedFromUserID = Auth::uid();
    invoice->forwardedFromUserName = Auth::username();
    // Times 1000, unlike the date of a forwarded text or picture: 1700000000 becomes
    // 1700000000000.
    invoice->forwardedMessageDate = Convert::numberText(message.created() * 1000);
    invoice->id = Convert::numberText(to.messageID());
    ChatManager::sendInvoiceByData(invoice, to.uid());
}

// Files of other types fail this test and go through forwardText(), which encrypts their payload
// as it stands.
bool isPicture(const ChatSystemMsgVO& payload)
{
    return payload.fileType() == ChatSystemMsgVO::FILETYPE_IMG
        || payload.fileType() == ChatSystemMsgVO::FILETYPE_IMG_CRYPTED;
}
}

void ForwardingManager::openSelectAdresseeScreenForForwardingMessage(
    const Message& message, const std::shared_ptr<ScreenData>& backData)
{
    if (!message)
        return;
    const Chat from = ChatManager::getChatByUID(message->chatUID());
    // A clone, so that decrypting it leaves the message in the list as it is.
    waiting() = message->getClone();
    // Without its chat the clone may stay encrypted; the check of crypted() then stops it when it
    // is to be sent.
    if (from)
        waiting()->decrypt(from->chatSecurityKey(), from->pin());
    ChatNeighbours::chooseAddressee([=](const ChatNeighbours::Addressee& addressee) { onChosen(addressee, backData); });
}

Message ForwardingManager::currentForwardingMessage() { return waiting(); }

void ForwardingManager::forwardForwardingMessageToCurrentChat()
{
    const Chat to = ChatManager::getCurrentChat();
    // With no current chat the message goes on waiting. Otherwise it is taken out before the
    // checks below, so that neither a second call nor a failure sends it again.
    const Message message = to ? std::exchange(waiting(), nullptr) : nullptr;
    if (!message)
        return;
    // An encrypted text would be unreadable in the target, and without the target's key nothing
    // can be encrypted for it.
    if (message->crypted() || to->chatSecurityKey().isEmpty()) {
        ToastMessage::display(Lang::sendMessageFail);
        return;
    }
    const auto& payload = message->systemMessageVO();
    if (payload && payload->invoiceVO())
        forwardInvoice(*message, *to);
    else if (payload && isPicture(*payload))
        forwardPicture(message, *to);
    else
        forwardText(*message, *to);
}

void ForwardingManager::clearForwardingMessage() { waiting() = nullptr; }
