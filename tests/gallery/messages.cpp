#include "Config.h"
#include "Gallery.h"
#include "gui/list/renderers/chatMessageElements/IMessageRenderer.h"
#include "gui/list/renderers/chatMessageElements/MessageType.h"
#include "sys/auth/AuthState.h"
#include "sys/crypter/Crypter.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"

namespace {
std::shared_ptr<ChatMessageVO> message(const QJsonObject& payload, const char* sender = "anna")
{
    static const QString key = "Ab9xQ0mKz7Lr2TnW5cVe8HsD1fGj4PyU";
    const auto message = make<ChatMessageVO>(QJsonObject {{"id", 5},
        {"text", Crypter::crypt(ChatSystemMsgVO::write(payload), key)}, {"user_uid", sender}, {"user_name", sender}});
    message->decrypt(key);
    return message;
}

// Each by the element that a row takes for it.
void show(GalleryBoard& board, const std::shared_ptr<ChatMessageVO>& message)
{
    const auto element = makeMessageRenderer(messageTypeOf(*message));
    element->draw(message, int(0.65 * board.viewWidth()), nullptr);
    board.add(element, element->getWidth(), element->getContentHeight());
}

std::shared_ptr<ChatMessageVO> gift(int type, const char* sender)
{
    return message({{"type", "gift"}, {"method", "giftSent"},
                       {"additionalData",
                           QJsonObject {{"type", type}, {"customValue", 12.5}, {"currency", "USD"},
                               {"recieverSecret", true}, {"comment", say("Thank you for the good talk")}}}},
        sender);
}

void messages(GalleryBoard& board)
{
    AuthState::get().uid = "me";
    board.row("Stickers");
    for (const char* sticker : {"164,1", "98,1"})
        show(board, message({{"type", "sticker"}, {"method", "stickerSent"}, {"additionalData", sticker}}));
    board.row("Gifts: received, given");
    for (int type = 0; type < 6; ++type)
        show(board, gift(type, type % 2 == 0 ? "anna" : "me"));
    board.row("Tips for the winner");
    show(board,
        message({{"type", "chatSystem"}, {"method", "methodTipsPaid"},
            {"additionalData",
                QJsonObject {{"type", 7}, {"customValue", 10}, {"currency", "EUR"},
                    {"user", QJsonObject {{"uid", "u2001"}, {"avatar", ""}, {"name", "Anna"}}}}}}));
    board.row("Money, without and with a comment");
    for (const QString& comment :
        {QString(), say("For lunch"), say("For lunch, the taxi and the tickets of both of us")})
        show(board,
            message({{"type", "money"}, {"method", "moneyTransfer"},
                {"additionalData", QJsonObject {{"amount", 12.5}, {"currency", "EUR"}, {"comment", comment}}}}));
}

const GalleryPage messagesPage {"messages", &messages};
}
