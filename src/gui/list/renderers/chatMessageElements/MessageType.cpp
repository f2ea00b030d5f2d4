/*
 * Decides which element draws a message and how the row around it is dressed. messageTypeOf asks
 * the message's own flags first, then deciphers it and looks up the payload's type, method or file
 * type by name. lookOf takes the resulting type as an index into the table of looks, whose entry
 * also holds the function that makes the element. A forwarded message is judged by the payload
 * inside it, but falls back to text where the element could not draw that.
 */
#include "gui/list/renderers/chatMessageElements/MessageType.h"

#include "gui/list/renderers/chatMessageElements/ChatMessageRendererAction.h"
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererAdditionalQuestionsSettings.h"
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererBotMenu.h"
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererChatSystemMessage.h"
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererFile.h"
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererGift.h"
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererImage.h"
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererInvoice.h"
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererMoney.h"
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererNews.h"
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererSticker.h"
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererSystemMessage.h"
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererText.h"
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererTipsWinner.h"
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererVoice.h"
#include "sys/chatManager/ChatManager.h"
#include "type/ChatMessageType.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"

#include <array>

namespace {
using Payload = ChatSystemMsgVO;

// One row of a table that typeOf searches from the top, by the exact name.
struct KindOfMessage {
    const char* kind; // of the payload
    MessageType type;
};

// Files and system events are not listed, as typeOfPayload settles them before it comes here. A
// name that is missing gives None.
constexpr KindOfMessage kinds[] {
    {Payload::TYPE_STICKER, MessageType::Sticker},
    {Payload::TYPE_LOCAL_QUESTION, MessageType::ExtraRewards},
    {Payload::TYPE_VOICE, MessageType::Voice},
    {Payload::TYPE_RAVLO, MessageType::Text},
    {Payload::TYPE_COMPLAIN, MessageType::Text},
    {Payload::TYPE_INVOICE, MessageType::Invoice},
    {Payload::TYPE_GIFT, MessageType::Gift},
    {Payload::TYPE_MONEY, MessageType::Money},
};

// By method. Under any other one stand the sender's own words, and they must not look like the app's.
constexpr KindOfMessage events[] {
    {Payload::METHOD_NEWS, MessageType::News},
    {Payload::METHOD_TIPS_PAID, MessageType::TipsWinner},
    {Payload::METHOD_BOT_MENU, MessageType::BotMenu},
    {Payload::METHOD_USER_ADD, MessageType::ChatSystemMessage},
    {Payload::METHOD_USER_REMOVE, MessageType::ChatSystemMessage},
    {Payload::METHOD_GIFT_IN_GROUP_CHAT, MessageType::ChatSystemMessage},
    {Payload::METHOD_VI_COMPLETE, MessageType::ChatSystemMessage},
};

// The fallback is File, so a file type that nobody knows still gets an element that can show it as
// a file.
MessageType typeOfFile(const QString& fileType)
{
    for (const char* picture : {Payload::FILETYPE_IMG, Payload::FILETYPE_IMG_CRYPTED, Payload::FILETYPE_VIDEO,
             Payload::FILETYPE_PUZZLE_CRYPTED})
        if (fileType == QLatin1String(picture))
            return MessageType::Image;
    return MessageType::File;
}

// The length is part of the parameter's type, so a table is passed without a count. The caller
// chooses what an unlisted name means: Text for an event, None for a kind.
template <std::size_t N> MessageType typeOf(const QString& name, const KindOfMessage (&table)[N], MessageType otherwise)
{
    for (const auto& [kind, type] : table)
        if (name == QLatin1String(kind))
            return type;
    return otherwise;
}

// For files and system events the type alone says too little, so a second field decides. A system
// event with METHOD_NEWS becomes News, one with an unlisted method becomes Text.
MessageType typeOfPayload(const ChatSystemMsgVO& payload)
{
    const QString& type = payload.type();
    if (type == QLatin1String(Payload::TYPE_FILE))
        return typeOfFile(payload.fileType());
    if (type == QLatin1String(Payload::TYPE_CHAT_SYSTEM))
        return typeOf(payload.method(), events, MessageType::Text);
    return typeOf(type, kinds, MessageType::None);
}

// Gives the making of each element the same plain signature, so that the table can be constexpr
// and hold a mere function pointer.
template <class Element> std::shared_ptr<IMessageRenderer> elementOf() { return make<Element>(); }

using Face = MessageLook::Face;
using Tail = MessageLook::Tail;

// In the order of the types.
constexpr MessageLook looks[] {
    {.type = MessageType::None, .make = &elementOf<ChatMessageRendererText>},
    {.type = MessageType::Text, .make = &elementOf<ChatMessageRendererText>, .tail = Tail::Both},
    {.type = MessageType::Image, .make = &elementOf<ChatMessageRendererImage>, .tail = Tail::Both},
    {.type = MessageType::File, .make = &elementOf<ChatMessageRendererFile>},
    {.type = MessageType::Voice, .make = &elementOf<ChatMessageRendererVoice>, .tail = Tail::Both},
    {.type = MessageType::Sticker, .make = &elementOf<ChatMessageRendererSticker>},
    {.type = MessageType::Invoice, .make = &elementOf<ChatMessageRendererInvoice>},
    {.type = MessageType::Action,
        .make = &elementOf<ChatMessageRendererAction>,
        .face = Face::None,
        .hasName = false,
        .hasLikes = false,
        .hasTime = false},
    {.type = MessageType::BotMenu,
        .make = &elementOf<ChatMessageRendererBotMenu>,
        .tail = Tail::OfOthers,
        .hasLikes = false},
    {.type = MessageType::SystemMessage,
        .make = &elementOf<ChatMessageRendererSystemMessage>,
        .face = Face::None,
        .isCentred = true,
        .hasName = false,
        .hasLikes = false,
        .hasTime = false},
    {.type = MessageType::ExtraRewards,
        .make = &elementOf<ChatMessageRendererAdditionalQuestionsSettings>,
        .face = Face::None},
    {.type = MessageType::ChatSystemMessage,
        .make = &elementOf<ChatMessageRendererChatSystemMessage>,
        .face = Face::None,
        .isCentred = true,
        .hasName = false,
        .hasLikes = false},
    {.type = MessageType::Gift, .make = &elementOf<ChatMessageRendererGift>, .tail = Tail::Both},
    {.type = MessageType::Money, .make = &elementOf<ChatMessageRendererMoney>, .tail = Tail::Both},
    {.type = MessageType::TipsWinner,
        .make = &elementOf<ChatMessageRendererTipsWinner>,
        .face = Face::Above,
        .isCentred = true,
        .hasName = false,
        .hasLikes = false},
    {.type = MessageType::News, .make = &elementOf<ChatMessageRendererNews>, .tail = Tail::OfOthers, .hasLikes = false},
};

// lookOf does not search, so each look must stand at the number of its type. If TipsWinner and
// News changed places, looks[14].type would be 15 and the build would stop.
constexpr bool areInOrder()
{
    for (int i = 0; i < messageTypes; ++i)
        if (int(looks[i].type) != i)
            return false;
    return true;
}
// The size comes first, because with too few looks the loop would read past the end of the table.
// The number of types is taken from News, so a new type belongs before it, or messageTypes has to
// change too.
static_assert(std::size(looks) == messageTypes && areInOrder());
}

// Has to run before the payload is read. A message that is not marked as enciphered returns at
// once, so callers need not check.
void decipher(ChatMessageVO& message)
{
    if (!message.crypted())
        return;
    // The message is not asked which chat it comes from: key and PIN are those of the chat that is
    // open now.
    const auto chat = ChatManager::getCurrentChat();
    message.decrypt(chat ? chat->chatSecurityKey() : QString(), chat ? chat->pin() : QString());
}

// Not a mere question: it may decrypt the message and the one forwarded in it, which is why it
// takes them without const.
MessageType messageTypeOf(ChatMessageVO& message)
{
    // Both flags are known without the payload, so nothing is deciphered for them. If both are
    // set, Action wins.
    if (message.action)
        return MessageType::Action;
    if (message.systemMessage)
        return MessageType::SystemMessage;
    decipher(message);
    const auto& payload = message.systemMessageVO();
    if (!payload)
        return MessageType::Text;
    if (message.typeEnum() != ChatMessageType::FORWARDED)
        return typeOfPayload(*payload);
    // A forward that carries no message inside is drawn as text.
    const auto forwarded = payload->forwardVO();
    if (!forwarded)
        return MessageType::Text;
    // The inner message has its own mark for being enciphered, so opening the outer one is not
    // enough.
    decipher(*forwarded);
    const MessageType type
        = forwarded->systemMessageVO() ? typeOfPayload(*forwarded->systemMessageVO()) : MessageType::Text;
    // The other elements look into the message's own payload, where they would find an empty gift or voice.
    const bool drawsForwarded
        = type == MessageType::None || type == MessageType::Sticker || type == MessageType::BotMenu;
    // A forwarded sticker stays a Sticker, while a forwarded voice, gift or picture becomes Text.
    return drawsForwarded ? type : MessageType::Text;
}

// There is no check of the range: the type must be one of the enum's, as messageTypeOf gives it.
// The reference stays valid as long as the program runs, since the table is static.
const MessageLook& lookOf(MessageType type) { return looks[int(type)]; }
