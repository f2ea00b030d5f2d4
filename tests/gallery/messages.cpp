/*
 * Shows chat messages on three gallery pages, two with single bubbles and one with whole rows in a
 * list. Most samples start as a JSON payload that message() encrypts, wraps and decrypts again, so
 * that they pass through the parsing of a real message; show() then lets the message's type choose
 * the element that draws it. The rows of bubbles() are plain text instead and go through
 * ListChatItem. The pages set the user's uid to "me" first, which makes messages of that sender
 * the user's own.
 */
#include "Config.h"
#include "Gallery.h"
#include "data/ChatSystemMessageData.h"
#include "data/Entry.h"
#include "data/Value.h"
#include "data/screenAction/customActions/CallGetEuroAction.h"
#include "gui/list/List.h"
#include "gui/list/renderers/ListChatItem.h"
#include "gui/list/renderers/chatMessageElements/IMessageRenderer.h"
#include "gui/list/renderers/chatMessageElements/MessageType.h"
#include "langs/Lang.h"
#include "sys/auth/AuthState.h"
#include "sys/crypter/Crypter.h"
#include "sys/usersManager/UsersManager.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"

namespace {
// The payload is written as system message text, encrypted and put into the same JSON fields as a
// message from a chat, then decrypted in place. The sender serves as both uid and shown name; "me"
// stands for the user once a page has set AuthState.
std::shared_ptr<ChatMessageVO> message(const QJsonObject& payload, const char* sender = "anna")
{
    // One key for both directions; decrypt() has to get the one that crypt() was given, or the
    // payload can't be read back.
    static const QString key = "Ab9xQ0mKz7Lr2TnW5cVe8HsD1fGj4PyU";
    const auto message = make<ChatMessageVO>(QJsonObject {{"id", 5},
        {"text", Crypter::crypt(ChatSystemMsgVO::write(payload), key)}, {"user_uid", sender}, {"user_name", sender}});
    message->decrypt(key);
    return message;
}

// Each by the element that a row takes for it.
void show(GalleryBoard& board, const std::shared_ptr<ChatMessageVO>& message, double share = 0.65)
{
    constexpr Rgb ground = 0xC4DEF1; // of chats
    const int margin = Config::MARGIN();
    const auto element = lookOf(messageTypeOf(*message)).make();
    // Drawing comes before measuring, because the sizes asked for below depend on the message and
    // on the width allowed here. With a share of 0.65 and a view of 1000 pixels, the element may
    // take 650.
    element->draw(message, int(share * board.viewWidth()), nullptr);
    // The larger of both widths counts, plus a margin on either side: a bubble of 200 with a menu
    // of 260 and margins of 10 makes a plate of 280.
    const int width
        = std::max(element->getWidth(), int(element->width())) + 2 * margin; // menus are wider than their bubble
    const int height = element->getContentHeight() + 2 * margin;
    const auto chat = plate(width, height, ground);
    element->setPosition(margin, margin);
    chat->addChild(element);
    board.add(chat, width, height);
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
    // Global state, set before any message is drawn, so that gifts sent by "me" appear as given
    // and those of "anna" as received.
    AuthState::get().uid = "me";
    board.row("Stickers");
    for (const char* sticker : {"164,1", "98,1"})
        show(board, message({{"type", "sticker"}, {"method", "stickerSent"}, {"additionalData", sticker}}));
    board.row("Gifts: received, given");
    // The six gift types take turns between the two sides: 0, 2 and 4 are received, 1, 3 and 5 are
    // given.
    for (int type = 0; type < 6; ++type)
        show(board, gift(type, type % 2 == 0 ? "anna" : "me"));
    board.row("Tips for the winner");
    show(board,
        message({{"type", "chatSystem"}, {"method", "methodTipsPaid"},
            {"additionalData",
                QJsonObject {{"type", 7}, {"customValue", 10}, {"currency", "EUR"},
                    {"user", QJsonObject {{"uid", "u2001"}, {"avatar", ""}, {"name", "Anna"}}}}}}));
    board.row("Money, without and with a comment");
    // No comment, one that is short, and one long enough to need wrapping.
    for (const QString& comment :
        {QString(), say("For lunch"), say("For lunch, the taxi and the tickets of both of us")})
        show(board,
            message({{"type", "money"}, {"method", "moneyTransfer"},
                {"additionalData", QJsonObject {{"amount", 12.5}, {"currency", "EUR"}, {"comment", comment}}}}));
}

const GalleryPage messagesPage {"messages", &messages};

std::shared_ptr<ChatMessageVO> file(const char* fileType, const char* title, const QJsonObject& more = {})
{
    QJsonObject payload {{"type", "file"}, {"method", "fileSended"}, {"fileType", fileType}, {"title", title},
        {"additionalData", "p1,640,480"}};
    // Entries of the caller are put in last, so they add to the defaults or replace a default of
    // the same key. The puzzle picture in cards() adds its "puzzleData" this way and keeps all the
    // rest.
    for (auto one = more.begin(); one != more.end(); ++one)
        payload[one.key()] = one.value();
    return message(payload);
}

std::shared_ptr<ChatMessageVO> invoice(int status, const char* from, const char* to, bool forwarded = false)
{
    // The payload of an invoice carries only uids, so the people behind them are registered with
    // their names first. "me" isn't among them.
    for (const auto& [uid, name] : {std::pair {"anna", "Anna"}, {"bob", "Bob"}, {"carl", "Carl"}})
        UsersManager::getUserByChatUserObject({{"uid", uid}, {"name", name}});
    // The status is passed on as a number; cards() goes through 0 to 3, in the order of its
    // caption. The invoice's sender is also the sender of the message.
    QJsonObject payload {{"type", "invoice"}, {"title", "Sent a invoice"}, {"purpose", "purpose"}, {"amount", 10.5},
        {"currency", "EUR"}, {"message", say("For lunch, the taxi and the tickets of both of us")},
        {"fromUserUID", from}, {"toUserUID", to}, {"id", "1"}, {"status", status}, {"showCancel", true}};
    // A message handed on has these two fields in addition; without them the payload is that of an
    // ordinary invoice.
    if (forwarded) {
        payload["forwardedFromUserID"] = "carl";
        payload["forwardedMessageDate"] = "1700000000000";
    }
    return message(payload, from);
}

void cards(GalleryBoard& board)
{
    AuthState::get().uid = "me";
    board.row("Files, voice, pictures on their way, a picture to buy");
    show(board, file("file", "Contract.pdf"));
    show(board,
        message({{"type", "voice"}, {"method", "voiceSent"},
            {"additionalData", QJsonObject {{"uid", "v1"}, {"duration", 65}}}}));
    show(board, file("cimg", "a.jpg"), 0.4);
    show(board,
        file("cimgPuzzle", "a.jpg",
            {{"puzzleData", QJsonObject {{"amount", 2}, {"currency", "EUR"}, {"isPaid", true}}}}),
        0.4);
    board.row("Invoices: to pay, sent, cancelled, rejected, paid, handed on");
    // Status 0 appears twice, once addressed to the user and once sent by the user to Bob, since
    // the card depends on the side as well as on the status.
    show(board, invoice(0, "anna", "me"));
    show(board, invoice(0, "me", "bob"));
    for (int status : {1, 2, 3})
        show(board, invoice(status, "anna", "me"));
    show(board, invoice(0, "anna", "me", true));
    board.row("News, a bot's menu, a notice with buttons");
    show(board,
        message({{"type", "chatSystem"}, {"method", "news"}, {"title", say("New rates")},
            {"additionalData", say("Do you really want to leave the chat? Its messages are lost.")},
            {"url", "https://example.org/rates"}}));
    // Here the additional data is JSON inside a string, not a nested object as in the other
    // samples, so it is parsed in a step of its own.
    show(board,
        message({{"type", "chatSystem"}, {"method", "botMenu"}, {"title", "Menu"},
            {"additionalData",
                R"({"menu":{"title":"What next?","items":[{"text":"Rates","action":"rates"},{"text":"Help","action":"help"}]}})"}}));
    // Built by hand, without payload or encryption: the system message with its buttons is set
    // directly, and show() finds the element from that.
    const auto notice = make<ChatMessageVO>();
    notice->systemMessage = make<ChatSystemMessageData>();
    notice->systemMessage->title = "Anna";
    notice->systemMessage->message = Lang::contactNotInList;
    for (const QString& text : {QString(Lang::addToContacts), QString(Lang::textBlock)}) {
        const auto button = make<ButtonActionData>();
        button->text = text;
        notice->systemMessage->addButton(button);
    }
    show(board, notice);
    board.row("Settings of a question, and what a tap opens");
    for (const char* method : {"type", "extraTips", "secret"})
        show(board, message({{"type", "localQuestion"}, {"method", method}}));
    const auto action = make<ChatMessageVO>();
    action->action = make<CallGetEuroAction>();
    action->action->setData(make<TextValue>(Lang::questionInfoButton));
    action->action->setAdditionalData(make<Entry>("EXTRA TIPS:", "10 EUR"));
    show(board, action);
}

const GalleryPage cardsPage {"cards", &cards};

// Plain text, so neither a key nor decrypt() is needed. The time follows from the id without its
// sign, 1000 seconds per step: ids 3 and -4 give 1700003000 and 1700004000, which keeps the rows
// in order of time even where an id is negative.
std::shared_ptr<ChatMessageVO> words(int id, const QString& text, const char* sender)
{
    return make<ChatMessageVO>(QJsonObject {{"id", id}, {"created", 1700000000 + 1000 * std::abs(id)}, {"text", text},
        {"usePlainText", true}, {"user_uid", sender}, {"user_name", sender}});
}

// In whole rows, from both sides
void bubbles(GalleryBoard& board)
{
    AuthState::get().uid = "me";
    const QString word = QStringLiteral("Donaudampfschifffahrtsgesellschaft");
    // The payload of a forwarded message is written out once and then used as the plain text of a
    // row, with the long name and the long word nested inside.
    const QString forwarded = ChatSystemMsgVO::write({{"type", "forwarded"}, {"title", "forwardedMessage"},
        {"additionalData",
            QJsonObject {{"text", word}, {"usePlainText", true}, {"created", 1700000000},
                {"user_name", "Maximiliane Donaudampfschiff von Hohenstein"}, {"user_uid", "max"}}}});
    List::Rows rows;
    // Counts up by one per row and stays positive itself; only the id handed to words() may be
    // negative. The ids run 1, -2, 3, 4, 5, -6, 7, 8 and so on: every second message of "me" gets
    // a negative one, as the remainder is taken before the count goes up.
    int id = 0;
    for (const QString& text : {QStringLiteral("Ok"), word + word + word, QStringLiteral("שלום, מה שלומך היום? 12:30"),
             QStringLiteral("مرحبا، كيف حالك اليوم؟ أراك غدا في المحطة الساعة التاسعة"),
             QStringLiteral("我们明天上午九点在火车站见面,请不要忘记带上你的护照和车票。"),
             QStringLiteral(
                 "😀😀😀😀😀😀😀😀😀😀😀😀 ok 👍🏽 ❤️ 🖐️ 👨‍👩‍👧 "
                 "🇨🇭"),
             QStringLiteral("a\n\n\tb <b>&amp;</b>"), QString(), forwarded})
        for (const char* sender : {"anna", "me"})
            rows.push_back(words(sender == QLatin1String("me") && id % 4 == 1 ? -++id : ++id, text, sender));
    const auto list = make<List>("gallery");
    list->setMask();
    list->setBackground(true);
    list->setBackgroundColor(0xC4DEF1);
    // As wide as the whole view, because the rows place their bubbles at the left or the right
    // edge themselves. It is set before setData(), so the rows are laid out for this width.
    list->setWidthAndHeight(board.viewWidth(), Config::fingers(30));
    board.add(list->view(), list->width(), list->height());
    board.keep(list);
    list->setData(rows, rendererOf<ListChatItem>);
}

const GalleryPage bubblesPage {"bubbles", &bubbles};
}
