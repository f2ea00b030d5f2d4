/*
 * Decides what can be done with a chat message and offers it in a dialog. itemsFor() works out the
 * permitted names from the message, the chat and the user's role; open() turns them into rows that
 * carry their index in the items table, and the chosen index leads back to the method to call.
 * Between opening and choosing only the id and the text are held, and the message is looked up
 * again by its id. The actions themselves are passed on to the host screen or to the managers.
 */
#include "screens/chat/ChatMessageMenu.h"

#include "Config.h"
#include "data/GiftData.h"
#include "data/LinkRow.h"
#include "gui/list/renderers/ListLink.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "screens/chat/IChatHost.h"
#include "sys/Gifts.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ForwardingManager.h"
#include "sys/chatManager/askToRemove.h"
#include "sys/chatManager/isSecretHere.h"
#include "sys/connectionManager/serverTime.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/PickerData.h"
#include "type/ChatItemContextMenuItemType.h"
#include "type/ChatMessageType.h"
#include "type/ChatRoomType.h"
#include "type/GiftType.h"
#include "type/Screens.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/screen/ChatScreenData.h"

namespace {
using Type = ChatItemContextMenuItemType;
using Payload = ChatSystemMsgVO;

constexpr double editWindow = 1800; // seconds

template <std::size_t N> bool isOneOf(const QString& text, const char* const (&others)[N])
{
    return std::ranges::any_of(others, [&](const char* other) { return text == QLatin1String(other); });
}

constexpr const char* menuless[] {ChatMessageType::SYSTEM, ChatMessageType::MESSAGE_RAVLO, ChatMessageType::COMPLAIN};
constexpr const char* forwarded[] {ChatMessageType::INVOICE, ChatMessageType::TEXT, ChatMessageType::STICKER};
constexpr const char* forwardedFiles[] {Payload::FILETYPE_IMG, Payload::FILETYPE_IMG_CRYPTED};

// While a dialog is open the chat may be loaded anew, and with it all its records.
ChatMessageMenu::Message find(double id)
{
    const auto chat = ChatManager::getCurrentChat();
    // Null if the message has gone meanwhile; the chosen action is then dropped without a word.
    return chat ? chat->getMessageById(id) : nullptr;
}

bool isText(const ChatMessageVO& message) { return message.typeEnum() == ChatMessageType::TEXT; }
QString fileTypeOf(const ChatMessageVO& message)
{
    return message.systemMessageVO() ? message.systemMessageVO()->fileType() : QString();
}

// Admins may remove whatever gets this far, and so may the owner and moderators of a channel.
// Others can only take back their own messages, within the edit window and not if they are system
// messages.
bool mayRemove(const ChatMessageVO& message, const ChatVO& chat)
{
    const bool rulesChannel
        = chat.type() == ChatRoomType::CHANNEL && (chat.isOwner(Auth::uid()) || chat.isModerator(Auth::uid()));
    const bool mayTakeBack = message.isOwn() && ChatMessageMenu::isInEditWindow(message)
        && message.typeEnum() != QLatin1String(Payload::TYPE_CHAT_SYSTEM);
    return Config::isAdmin(Auth::uid()) || rulesChannel || mayTakeBack;
}

bool mayReward(const ChatMessageVO& message, const ChatVO& chat)
{
    const auto question = chat.type() == ChatRoomType::CHANNEL ? chat.getQuestion() : nullptr;
    // A gift goes only from the one who asked the channel's question, while it is unpaid, to
    // somebody else. The user must be known, since sendGift() dereferences it.
    return question && question->isMine() && !question->isPaid() && !message.isOwn() && message.userVO();
}

bool mayForward(const ChatMessageVO& message)
{
    // Either test is enough: a file message qualifies by its file type even though its message
    // type is not in the list.
    return isOneOf(message.typeEnum(), forwarded) || isOneOf(fileTypeOf(message), forwardedFiles);
}

// For messages with a negative id. Text can be copied or sent again, a video can only be removed,
// and an empty list for the rest means that no menu opens.
QStringList itemsForUnsent(const ChatMessageVO& message)
{
    if (isText(message))
        return {Type::COPY, Type::RESEND};
    return fileTypeOf(message) == QLatin1String(Payload::FILETYPE_VIDEO) ? QStringList(Type::REMOVE) : QStringList();
}
}

// The position in this table serves as the row id, so its order is also the order in the menu. A
// null method stands for copying, which open() handles itself.
const ChatMessageMenu::Item ChatMessageMenu::items[] = {
    {Type::COPY, Lang::textCopy, nullptr}, // what was read, whatever has become of the message
    {Type::EDIT, Lang::textEdit, &ChatMessageMenu::edit},
    {Type::REMOVE, Lang::textRemove, &ChatMessageMenu::remove},
    {Type::RESEND, Lang::resendMessage, &ChatMessageMenu::resend},
    {Type::SEND_GIFT, Lang::sendGift, &ChatMessageMenu::sendGift},
    {Type::FORWARD, Lang::forwardMessage, &ChatMessageMenu::forward},
};

bool ChatMessageMenu::isInEditWindow(const ChatMessageVO& message)
{
    // Measured by the server's clock, as a wrong clock on the phone would shift the window. At
    // server time 10000 a message created at 8201 is still inside, one created at 8200 is not.
    return message.created() > serverTime() - editWindow;
}

QStringList ChatMessageMenu::itemsFor(const ChatMessageVO& message, const ChatVO& chat)
{
    const bool isEmpty = isText(message) && message.text().isEmpty();
    if (message.isAppRow() || isEmpty || isOneOf(message.typeEnum(), menuless))
        return {};
    // Has to come before the other rules, which would offer editing or forwarding for a message
    // that is still unsent.
    if (message.id() < 0)
        return itemsForUnsent(message);
    // What nobody can read can still be removed.
    const bool isReadable = !message.crypted();
    QStringList names;
    if (isReadable && isText(message))
        names += Type::COPY;
    // Narrower than copying: the text must also be the user's own and recent, and the user must
    // not be banned in this chat.
    if (isReadable && isText(message) && message.isOwn() && isInEditWindow(message) && !Auth::isBanned(chat.uid()))
        names += Type::EDIT;
    if (mayRemove(message, chat))
        names += Type::REMOVE;
    if (mayReward(message, chat))
        names += Type::SEND_GIFT;
    if (isReadable && mayForward(message))
        names += Type::FORWARD;
    return names;
}

void ChatMessageMenu::open(const Message& message)
{
    const auto chat = ChatManager::getCurrentChat();
    const QStringList names = chat ? itemsFor(*message, *chat) : QStringList();
    std::vector<std::shared_ptr<LinkRow>> rows;
    // Goes through the table and not through the names, so the order in which itemsFor() adds them
    // does not matter.
    for (int i = 0; i < int(std::size(items)); ++i)
        if (names.contains(QLatin1String(items[i].name)))
            rows.push_back(make<LinkRow>(items[i].label, i));
    if (rows.empty())
        return;
    // Text and id are captured instead of the message, whose record may have been replaced by the
    // time a row is chosen.
    const Callback<std::shared_ptr<LinkRow>> onChosen
        = bound(this, [this, text = message->text(), id = message->id()](const std::shared_ptr<LinkRow>& row) {
              // Closing the dialog without a choice may hand over no row, and a negative id would
              // reach outside the table.
              if (!row || row->id < 0)
                  return;
              const auto act = items[row->id].act;
              // Copying needs no lookup, so it works even when the message is no longer there; the
              // other actions need the present record.
              if (!act)
                  Application::copyToClipboard(text);
              else if (const Message now = find(id))
                  (this->*act)(now);
          });
    DialogManager::showDialog(Screens::ScreenLinksDialog,
        pickerData<LinkRow>(
            {.title = Lang::textMenu, .rows = rows, .renderer = rendererOf<ListLink>, .callback = onChosen}));
}

void ChatMessageMenu::edit(const Message& message) { m_host.edit(*message); }

void ChatMessageMenu::remove(const Message& message) { askToRemove(*message); }

void ChatMessageMenu::resend(const Message& message) { ChatManager::resendMessage(message); }

void ChatMessageMenu::sendGift(const Message& message)
{
    const auto gift = make<GiftData>();
    gift->chatUID = message->chatUID();
    gift->type = GiftType::GIFT_X;
    gift->user = message->userVO();
    gift->recieverSecret = isSecretHere(*gift->user);
    Gifts::startGift(-1, gift);
}

void ChatMessageMenu::forward(const Message& message)
{
    ForwardingManager::openSelectAdresseeScreenForForwardingMessage(message, m_host.chatData());
}
