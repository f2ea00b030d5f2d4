/*
 * Measures and draws the rows of a chat: a message with what stands around its bubble, or the
 * plate of a day. getHeight has to run before getView, since it deciphers the message, settles
 * whether it sticks to the one above and leaves the top of the content in the row. getView passes
 * a MessageRow through the add methods; they record edges and zones in it for those that follow,
 * so their order matters. One body per message type is made on demand and shared by the rows of
 * that type.
 */
#include "gui/list/renderers/ListChatItem.h"

#include "Config.h"
#include "data/DayRow.h"
#include "gui/components/PersonAvatar.h"
#include "gui/lightbox/UIFactory.h"
#include "gui/list/List.h"
#include "gui/list/renderers/chatMessageElements/IMessageRenderer.h"
#include "gui/list/renderers/chatMessageElements/MessageStatusClip.h"
#include "langs/Lang.h"
#include "platform/Clock.h"
#include "platform/Picture.h"
#include "platform/Stage.h"
#include "sys/assets/makeIcon.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/phonebookManager/PhonebookManager.h"
#include "type/ChatMessageReactionType.h"
#include "type/ChatRoomType.h"
#include "type/HitZoneType.h"
#include "utils/fitInto.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/chat/ChatMessagesStickingManager.h"

namespace {
using Face = MessageLook::Face;
using Tail = MessageLook::Tail;

constexpr const char* QUESTION_SERVICE = "ravlo"; // sends the composer's own messages
constexpr const char* AVATAR_FIELD = "avatarForChat";
constexpr const char* THUMB_FIELD = "imageThumbURLWithKey";
constexpr Rgb nameColour = 0x999999;
constexpr double plateAlpha = 0.3;
constexpr double besideAlpha = 0.75;

double finger() { return Config::FINGER_SIZE(); }
int avatarRadius() { return int(0.33 * finger()); }
int faceSide() { return 2 * avatarRadius(); }
int sideMargin() { return int(0.23 * finger()); }
int tailGap() { return int(0.26 * finger()); } // between the margin or the face and the bubble
double tailRadius() { return std::ceil(0.25 * finger()); }
int tailSide() { return int(0.9 * tailRadius()); }
double nameGap() { return 0.04 * finger(); }
int likeSize() { return int(0.28 * finger()); }
int heartSide() { return int(0.3 * finger()); }

std::shared_ptr<TextField> label(const QString& text, int size, Rgb colour)
{
    const auto field = UIFactory::createTextField(size, false, true, colour);
    field->setText(text);
    return field;
}

// What stands beside the bubbles is read on what lies behind the list.
void suitBackground(TextField& text, const ListItem& item)
{
    // Without a colour for the background the text keeps its own colour and full opacity.
    const auto colour = IMessageRenderer::colourOnBackground(&item);
    if (!colour)
        return;
    TextFormat format = text.format();
    format.colour = *colour;
    text.setFormat(format);
    text.setAlpha(besideAlpha);
}

std::shared_ptr<Picture> heart(bool isMine, const ListItem& item)
{
    const int side = heartSide();
    if (isMine)
        return make<Picture>(makeIcon(IconId::HeartFill, side, side));
    // Only the outline takes the background's colour and fades with it; the filled heart looks the
    // same on any background.
    const auto colour = IMessageRenderer::colourOnBackground(&item);
    const auto outline = make<Picture>(makeIcon(IconId::HeartOutline, side, side, colour));
    outline->setAlpha(colour ? besideAlpha : 1);
    return outline;
}

// Of one line in that size; both are asked for with every row.
double measured(const char* sample, double size, double (TextField::*measure)() const)
{
    return ((*label(QString::fromLatin1(sample), int(size), 0)).*measure)();
}

double nameHeight()
{
    // Measured once, at first use, and kept as long as the program runs; a later change of the
    // finger size would not reach it.
    static const double height = measured("|", 0.26 * finger(), &TextField::height);
    return height;
}

double likesWidth()
{
    // Room for two digits is kept whatever the count is, so a bubble does not change its width
    // when likes arrive.
    static const double width = measured("00", likeSize(), &TextField::textWidth) + 4;
    return width;
}

int maxWidthOf(MessageType type, int width)
{
    if (type == MessageType::SystemMessage)
        return int(0.8 * width - 2 * sideMargin());
    if (type == MessageType::News)
        return int(width - likesWidth() - (faceSide() + 3.5 * sideMargin()) - tailSide());
    // With a finger of 100, a row of 1000 and 40 for the likes this is 900 - 40 - (66 + 46) - 22 =
    // 726. In a window 800 high an image then gets only 600.
    const int most = int(0.9 * width - likesWidth() - (faceSide() + 2 * sideMargin()) - tailSide());
    // A picture is square, and in a low window it is still to be seen whole between the bars.
    return type == MessageType::Image ? std::min(most, int(Stage::current()->height() - 2 * finger())) : most;
}

std::shared_ptr<ChatMessageVO> messageAt(const ListItem& item, int offset)
{
    // Null at the ends of the list, but also when the neighbour is the row of a day: a day
    // therefore parts two messages of one sender.
    const auto list = item.list();
    const auto other = list ? list->getItemByNum(item.num() + offset) : nullptr;
    return other ? other->dataAs<ChatMessageVO>() : nullptr;
}

bool isLast(const ListItem& item)
{
    const auto list = item.list();
    // A row outside a list counts as the last.
    return !list || item.num() + 1 == int(list->getStock().size());
}

// Face and tail stand at the last of several messages of one sender.
bool isLastInStack(const ListItem& item, const ChatMessageVO& message, bool isOwn)
{
    // The service's messages are not compared with their neighbours: only the one numbered 0
    // carries the face.
    if (!isOwn && message.name() == QLatin1String(QUESTION_SERVICE))
        return message.num() == 0;
    const auto next = messageAt(item, 1);
    return !next || next->userUID() != message.userUID();
}

bool showsName(const ListItem& item, const ChatMessageVO& message, MessageType type)
{
    if (!lookOf(type).hasName)
        return false;
    if (message.isEntryMessage && message.name() == QLatin1String(QUESTION_SERVICE) && item.num() == 0)
        return true;
    // Names are needed only where several people write. There the first message of a run carries
    // the name, while face and tail go to the last.
    const auto chat = ChatManager::getCurrentChat();
    const bool hasMany = chat && (chat->type() == ChatRoomType::GROUP || chat->type() == ChatRoomType::CHANNEL);
    if (!hasMany || message.isOwn())
        return false;
    const auto previous = messageAt(item, -1);
    return !previous || previous->userUID() != message.userUID();
}

void workOutSticking(const ListItem& item, ChatMessageVO& message)
{
    // Worked out once for each message; later calls keep the result.
    if (message.stiking != ChatMessageVO::STICKING_NOT_DEFINED)
        return;
    message.stiking = ChatMessageVO::STICKING_NO;
    const auto previous = messageAt(item, -1);
    if (!previous)
        return;
    // The row above may not have been measured yet, so it is deciphered here before the two are
    // compared. The caller has already deciphered the message itself.
    decipher(*previous);
    ChatMessagesStickingManager::updateMessagesStickingByIndex(message, *previous);
}

bool isSecret(const ChatMessageVO& message)
{
    const auto chat = ChatManager::getCurrentChat();
    const auto member = chat ? chat->getUser(message.userUID()) : nullptr;
    return member && member->secretMode();
}

QString senderName(ChatMessageVO& message)
{
    if (isSecret(message))
        return Lang::textIncognito;
    // Null means not yet looked up, empty means looked up without success. Keeping the two apart
    // spares the phonebook a second search for unknown senders.
    if (message.phonebookName.isNull()) {
        const QString known = PhonebookManager::getUsernameByUserUID(message.userUID());
        message.phonebookName = known.isNull() ? QStringLiteral("") : known;
    }
    if (!message.phonebookName.isEmpty())
        return message.phonebookName;
    // The last choices: the user's own display name, then the name that came with the message.
    const QString name = message.userVO() ? message.userVO()->getDisplayName() : QString();
    return name.isEmpty() ? message.name() : name;
}

QString dayText(QDate day)
{
    const QDate today = Clock::localTime().date();
    if (day == today)
        return Lang::textToday.text().toUpper();
    if (day == today.addDays(-1))
        return Lang::textYesterday.text().toUpper();
    // Month titles are counted from 0, QDate's months from 1: March asks for index 2.
    return QStringLiteral("%1 %2, %3").arg(Lang::getMonthTitleByIndex(day.month() - 1)).arg(day.day()).arg(day.year());
}

std::shared_ptr<Sprite> drawTail(bool own, Rgb colour)
{
    // With r = 25 and s = 22 the own tail runs from 20 out to 42.5, pointing right, and the other
    // from 22 back to 0, pointing left.
    const double r = tailRadius();
    const double s = tailSide();
    const auto tail = make<Sprite>();
    Graphics& pen = tail->graphics();
    pen.beginFill(colour);
    if (own) {
        pen.moveTo(0.8 * r, 0);
        pen.curveTo(0.9 * r, s, 1.7 * r, r);
        pen.curveTo(1.5 * r, 1.4 * r, 0.8 * s, 1.5 * s);
        pen.lineTo(0.8 * r, 0);
    } else {
        pen.moveTo(s, 0);
        pen.curveTo(0.8 * r, s, 0, r);
        pen.curveTo(0.6 * r, 1.6 * r, 1.3 * r, s);
        pen.lineTo(s, 0);
    }
    pen.endFill();
    return tail;
}

QString deliveryOf(const ChatMessageVO& message)
{
    const auto chat = ChatManager::getCurrentChat();
    if (!chat || chat->type() == ChatRoomType::GROUP || chat->isNotebook())
        return {};
    // Of several read messages only the newest shows the mark: if 5, 6 and 7 are read and 7 is the
    // last, 5 and 6 show nothing. Once 7 is removed, 6 has no read message after it and shows the
    // mark.
    const QString status = chat->getMsgStatusCode(message.id());
    // The last message that was read may have been removed since.
    const auto isReadLater = [&, last = chat->getLastReadMessageId()](const std::shared_ptr<ChatMessageVO>& other) {
        return other->id() > message.id() && other->id() <= last;
    };
    const bool isOlderRead = status == ChatMessageVO::STATUS_READ && std::ranges::any_of(chat->messages(), isReadLater);
    return isOlderRead ? QString() : status;
}

double timeGap() { return 0.05 * finger(); }

std::shared_ptr<TextField> timeOf(const ListItem& item, const ChatMessageVO& message, MessageType type)
{
    // The row, the type of message and a known time of creation must all allow it; callers test
    // for null.
    if (!item.drawTime || !lookOf(type).hasTime || !(message.created() > 0))
        return nullptr;
    const auto time = label(
        message.datePrecence().toLocalTime().toString(QStringLiteral("HH:mm")), int(0.2 * finger()), AppTheme::WHITE);
    suitBackground(*time, item);
    return time;
}
}

// What the add methods share while one message is drawn. The initialisers run in the order of
// declaration, so item, message and type must stay ahead of look, isOwn and time, which are
// derived from them.
struct ListChatItem::MessageRow {
    ListItem& item;
    std::shared_ptr<ChatMessageVO> message;
    MessageType type;
    IMessageRenderer& body;
    int width;
    const MessageLook& look = lookOf(type);
    bool isOwn = message->isOwn();
    std::vector<HitZoneData> zones {};
    double bubbleBottom = 0;
    // Infinite until a mark is drawn, so that no heart is taken to stand beside one.
    double statusTop = std::numeric_limits<double>::infinity(); // of the delivery mark
    double tailWidth = 0; // of the one that was drawn
    double left = 0; // what stands beside the bubble reaches to here
    double right = 0;
    std::shared_ptr<TextField> time = timeOf(item, *message, type); // null = not shown

    // Only to be called when there is a time, as it reads the field's height.
    double timeTop() const { return speechBottom() - timeGap() - time->height(); }
    // Beside the last line that is spoken: a bot's buttons stand below it.
    double speechBottom() const
    {
        const int custom = body.getCustomContentHeight();
        return custom > 0 ? body.y() + custom : bubbleBottom;
    }
};

void ListChatItem::construct()
{
    IListRenderer::construct();
    m_view = make<Sprite>();
    // One clip serves all rows; it is given a new status for each own message.
    m_status = make<MessageStatusClip>();
}

void ListChatItem::dispose()
{
    m_view->removeChildren();
    // The bodies are dropped as well; element makes them again when they are next needed.
    m_elements = {};
}

IMessageRenderer& ListChatItem::element(MessageType type)
{
    // A body holds one message at a time. Its sizes are valid only until the next row of the same
    // type is measured or drawn.
    auto& element = m_elements[std::size_t(type)];
    if (!element)
        element = lookOf(type).make();
    return *element;
}

std::optional<std::size_t> ListChatItem::heightKey(const ListItem& item) const
{
    const auto message = item.dataAs<ChatMessageVO>();
    if (!message)
        return isLast(item);
    // No key, so these rows are measured each time.
    if (message->systemMessage || message->action)
        return {};
    const auto above = messageAt(item, -1);
    // The row above counts because the name and the sticking depend on it, and the last row has
    // extra space below. Whatever else getHeight comes to depend on must be added here, or rows
    // keep an outdated height.
    return qHashMulti(0, message->originalText(), message->id(), message->crypted(), int(message->stiking),
        above ? above->userUID() : QString(), above ? above->created() : 0, isLast(item), message->status());
}

int ListChatItem::getHeight(ListItem& item, int width)
{
    if (!item.data())
        return int(0.5 * finger());
    const auto message = item.dataAs<ChatMessageVO>();
    if (!message) {
        // The plate fills what is left below this: with a finger of 100 the row is 80 high, the
        // plate starts at 30 and is 50 high.
        item.elementYPosition = int(0.3 * finger());
        return int(0.8 * finger());
    }
    // Comes first, because the sticking, the type and the height are all taken from the message
    // after it.
    decipher(*message);
    workOutSticking(item, *message);
    // addFace later fetches the picture under this same name.
    item.addImageFieldForLoading(AVATAR_FIELD);
    if (message->systemMessageVO() && !message->systemMessageVO()->imageThumbURL().isEmpty())
        item.addImageFieldForLoading(THUMB_FIELD);

    const MessageType type = messageTypeOf(*message);
    IMessageRenderer& body = element(type);
    double height = body.getHeight(message, maxWidthOf(type, width), item);
    const int gap = body.getSmallGap(&item);
    if (showsName(item, *message, type))
        height += nameHeight() + nameGap();
    // With a gap of 4, a message that sticks to the one above starts at 4, another at 20; the last
    // row gets 20 more at its foot.
    item.elementYPosition = message->stiking == ChatMessageVO::STICKING_YES ? gap : 5 * gap;
    height += item.elementYPosition + (isLast(item) ? 5 * gap : 0);
    return std::min(int(height), IMessageRenderer::tallest);
}

std::shared_ptr<Node> ListChatItem::getView(ListItem& item, int height, int width, bool)
{
    m_view->removeChildren();
    // Cleared up front, so a row that draws nothing keeps no zones from an earlier drawing.
    item.setHitZones({});
    if (const auto day = item.dataAs<DayRow>()) {
        drawDay(*day, item.elementYPosition, height, width);
    } else if (const auto message = item.dataAs<ChatMessageVO>(); message && !message->isDisposed()) {
        const MessageType type = messageTypeOf(*message);
        // The zones are gathered in the row while it is drawn and handed to the item at the end.
        MessageRow row {item, message, type, element(type), width};
        drawMessage(row);
        item.setHitZones(std::move(row.zones));
    }
    return m_view;
}

void ListChatItem::addAt(const std::shared_ptr<Node>& node, QPointF place)
{
    node->setPosition(place.x(), place.y());
    m_view->addChild(node);
}

void ListChatItem::drawDay(const DayRow& row, int top, int height, int width)
{
    const auto text = label(dayText(row.day), std::max(9, int(0.19 * finger())), AppTheme::WHITE);
    // Four margins, two on each side of the text: a text of 100 with margins of 10 gives a plate
    // of 140, which in a row of 1000 starts at 430, its text at 450.
    const double plateWidth = text->width() + 4 * Config::MARGIN();
    const double x = int((width - plateWidth) / 2);
    const auto plate = make<Sprite>();
    plate->graphics().beginFill(AppTheme::BLACK, plateAlpha);
    plate->graphics().drawRoundRect(0, 0, plateWidth, height - top, 2 * int(2.5 * Config::MARGIN()));
    plate->graphics().endFill();
    addAt(plate, QPointF(x, top));
    addAt(text, QPointF(int(x + 2 * Config::MARGIN()), int(top + (height - top - text->height()) / 2)));
}

void ListChatItem::drawMessage(MessageRow& row)
{
    IMessageRenderer& body = row.body;
    // The body may still hold another row's message, so it is drawn before its width is used to
    // place it.
    body.draw(row.message, maxWidthOf(row.type, row.width), &row.item);
    // With a finger of 100 another's bubble starts at 23 + 66 + 26 = 115. An own one of 300 in a
    // row of 1000 starts at 1000 - 23 - 26 - 300 = 651.
    int x = sideMargin() + faceSide() + tailGap();
    if (row.look.isCentred)
        x = (row.width - body.getWidth()) / 2;
    else if (row.isOwn)
        x = row.width - sideMargin() - tailGap() - body.getWidth();
    // Set before the height, because addName puts the name at the body's x.
    body.setX(x);
    body.setY(row.item.elementYPosition + addName(row));
    m_view->addChild(m_elements[std::size_t(row.type)]);
    // Both edges start at the bubble and move outwards as things are added beside it.
    row.left = x;
    row.right = x + body.getWidth();
    row.bubbleBottom = body.y() + body.getContentHeight();

    // The mark goes before the likes, which give way to it; the time goes last of these, once both
    // edges are final.
    if (row.isOwn && row.type != MessageType::ChatSystemMessage)
        addStatus(row);
    addLikes(row);
    addFace(row);
    // Only own messages get their tail here; the others get it together with the face.
    const bool hasOwnTail = row.isOwn && row.look.tail == Tail::Both && isLastInStack(row.item, *row.message, true);
    if (hasOwnTail && body.isReadyToDisplay())
        addTail(row, true, x + body.getWidth() - int(0.23 * finger()), row.bubbleBottom);
    // After the tails, since it needs the width of the one drawn.
    addAnimatedZone(row);
    if (row.time)
        addTime(row);
    body.updateHitzones(row.zones);
}

// Gives the room that it takes.
double ListChatItem::addName(const MessageRow& row)
{
    if (!showsName(row.item, *row.message, row.type))
        return 0;
    const auto name = label(senderName(*row.message), int(0.26 * finger()), nameColour);
    suitBackground(*name, row.item);
    // A long name may run beyond the bubble, up to the margin at the right.
    fitInto(*name, row.width - row.body.x() - sideMargin());
    // Chinese lines are higher: they grow upwards, not over the bubble.
    addAt(name, QPointF(row.body.x(), row.item.elementYPosition + nameHeight() - name->height()));
    return nameHeight() + nameGap();
}

void ListChatItem::addLikes(MessageRow& row)
{
    const ChatMessageVO& message = *row.message;
    if (!row.look.hasLikes || message.isAppRow() || !(message.created() > 0))
        return;
    const bool isMine = message.isLiked();
    const auto likes
        = std::ranges::count(message.reactions, ChatMessageReactionType::LIKE, &ChatMessageReaction::reaction);
    // An own message shows a heart only once it is liked, while another's shows an empty one to
    // tap.
    if (row.isOwn && likes == 0 && !isMine)
        return;

    const int side = heartSide();
    const auto count = likes > 0 ? label(QString::number(likes), likeSize(), AppTheme::WHITE) : nullptr;
    const double countWidth = count ? count->width() + 0.05 * finger() : 0;
    if (count)
        suitBackground(*count, row.item);
    const double gap = 0.2 * finger();
    double y = int(row.body.y() + row.body.getContentHeight() / 2.0 - side / 2.0);
    // Beside a bubble of one line the delivery mark stands as high as the heart.
    const double edge = y + side > row.statusTop ? row.left : row.body.x();
    const double x = int(row.isOwn ? edge - side - gap - countWidth : row.right + gap);
    const double room = row.isOwn ? x : row.width - x - side - countWidth - timeGap();
    // A time of 50 with a gap of 5 needs 55 beside the heart. With only 40 left there, the heart
    // is raised until its foot is at the top of the time.
    if (row.time && room < row.time->width() + timeGap())
        y = std::min(y, row.timeTop() - side); // makes way for the time, which then stands below
    addAt(heart(isMine, row.item), QPointF(x, y));
    if (count)
        addAt(count, QPointF(int(x + side + 0.05 * finger()), int(y + (side - count->height()) / 2)));
    // An own message gets no zone, so its heart cannot be tapped; only the edge moves.
    if (row.isOwn) {
        row.left = std::min(row.left, x);
        return;
    }
    row.right = x + side + countWidth;
    // Larger than the heart, for the finger: with a heart of 30 and a finger of 100 the zone is
    // 130 wide, from 35 before the heart to 65 behind it, over the number.
    const int margin = int((finger() - side) / 2);
    row.zones.push_back({.type = isMine ? HitZoneType::REMOVE_REACTION_LIKE : HitZoneType::ADD_REACTION_LIKE,
        .x = int(x) - margin,
        .y = int(y) - margin,
        .width = int(side + finger()),
        .height = int(side + finger())});
}

void ListChatItem::addFace(MessageRow& row)
{
    const bool isWinner = row.look.face == Face::Above;
    // A face above is drawn for own messages too and for each message of a stack; the other kind
    // only beside the last message of someone else.
    if (!isWinner && (row.look.face == Face::None || row.isOwn || !isLastInStack(row.item, *row.message, false)))
        return;

    // The face above is twice as large and centred on the body from its top; the other stands at
    // the margin with its foot at the end of the speech.
    const int radius = isWinner ? 2 * avatarRadius() : avatarRadius();
    const double bottom = row.speechBottom();
    const QPointF place = isWinner ? QPointF(row.body.x() + row.body.getWidth() / 2.0 - radius, row.body.y())
                                   : QPointF(sideMargin(), bottom - 2 * radius);
    const auto chat = ChatManager::getCurrentChat();
    const auto picture = row.item.getLoadedImage(AVATAR_FIELD);
    // The support's icon only steps in when a company's chat has no loaded picture.
    const bool isSupport = !picture && chat && chat->type() == ChatRoomType::COMPANY;
    addAt(PersonAvatar::draw({.radius = double(radius),
              .picture = picture,
              .name = isWinner ? QString() : senderName(*row.message),
              .icon = isSupport ? IconId::SupportAvatar : IconId::None,
              .letterSize = 1.4 * avatarRadius()}),
        place);
    // One margin more on each side: a radius of 33 and a margin of 10 give a zone of 86 around a
    // face of 66.
    row.zones.push_back({.type = HitZoneType::AVATAR,
        .x = int(place.x() - Config::MARGIN()),
        .y = int(place.y() - Config::MARGIN()),
        .width = 2 * (radius + int(Config::MARGIN())),
        .height = 2 * (radius + int(Config::MARGIN()))});

    if (row.look.tail != Tail::None && row.body.isReadyToDisplay())
        addTail(row, false, sideMargin() + faceSide() + int(0.03 * finger()), bottom);
}

void ListChatItem::addTail(MessageRow& row, bool own, double x, double bottom)
{
    const auto tail = drawTail(own, row.body.getBackColor());
    tail->setPosition(x, bottom - tail->height() - 0.1 * finger());
    // Put behind everything else, so that the bubble covers the tail's inner edge.
    m_view->addChildAt(tail, 0);
    row.tailWidth = tail->width();
}

void ListChatItem::addAnimatedZone(const MessageRow& row)
{
    auto zone = row.body.animatedZone();
    if (!zone)
        return;
    // The animation covers the tail as well. A zone of 300 at 115 with a tail of 20 becomes 320
    // wide; for another's message it also moves to 95, as that tail is at the left.
    zone->rect.setWidth(int(zone->rect.width() + row.tailWidth));
    if (!row.isOwn)
        zone->rect.translate(-int(row.tailWidth), 0);
    if (zone->isAnimateImmeliately)
        row.item.animateImage(zone->name, zone->rect);
    else
        row.item.setAnimatedZone(zone->name, zone->rect);
}

void ListChatItem::addStatus(MessageRow& row)
{
    m_status->setStatus(deliveryOf(*row.message));
    // Without a mark, left and statusTop keep their first values, and the likes move up to the
    // bubble.
    if (!m_status->bitmap())
        return;
    row.left = row.body.x() - MessageStatusClip::side() - 0.1 * finger();
    row.statusTop = row.bubbleBottom - MessageStatusClip::side() - 0.07 * finger();
    addAt(m_status, QPointF(row.left, row.statusTop));
}

void ListChatItem::addTime(MessageRow& row)
{
    const double gap = timeGap();
    const double width = row.time->width();
    // Kept inside the row: with a right edge of 940, a gap of 5 and a time of 60 in a row of 1000,
    // it starts at 935 instead of 945.
    const double x
        = row.isOwn ? std::max(0.0, row.left - gap - width) : std::min(row.right + gap, row.width - gap - width);
    addAt(row.time, QPointF(int(x), int(row.timeTop())));
}
