/*
 * Draws one row of the list of chats: avatar, unread badge, date with delivery mark, title and a
 * one-line preview of the last message. fill() works from the right edge inwards, because the
 * widths returned by the trash button, the badge and the date decide how much room the title and
 * the preview get. The shortened title and the outcome of the search for smiles are written back
 * into the ChatVO, so drawing a row changes its record and the next drawing starts from those
 * results.
 */
#include "gui/list/renderers/ListConversation.h"

#include "gui/lightbox/UI.h"
#include "gui/list/ContextCollectionBuilder.h"
#include "gui/list/ListItem.h"
#include "gui/megaText/MegaText.h"
#include "sys/auth/Auth.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/theme/AppTheme.h"
#include "type/ChatRoomType.h"
#include "type/HitZoneType.h"
#include "utils/DateUtils.h"
#include "utils/isolated.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"

namespace {
constexpr Rgb badgeColour = AppTheme::GREEN_MEDIUM;
constexpr int longestPreview = 160; // nobody sees more of a message in one line

int rightMargin() { return Config::fingers(0.25); }

// As high as its first line, whatever lies below.
class Line : public Sprite {
public:
    explicit Line(double height)
        : m_height(height)
    {
    }
    double height() const override { return m_height; }

private:
    double m_height;
};

// Measured from the top of the field, so that two fields with different line heights can be set on
// one baseline.
double baseline(const TextField::Line& line) { return line.y + line.ascent; }

// Rows without a uid lead to what the user does not have yet.
IconId iconOf(const ChatVO& chat)
{
    if (!chat.uid().isEmpty())
        return IconId::None;
    return chat.type() == ChatRoomType::CHANNEL ? IconId::AddAvatar : IconId::SupportAvatar;
}

// Null for a group, for a partner in secret mode and for a notebook; the avatar then gets no user
// to draw from.
std::shared_ptr<UserVO> partnerOf(const ChatVO& chat)
{
    const auto partner = chat.isBetweenTwo() ? chat.partner() : nullptr;
    return partner && !partner->secretMode() && !partner->isNotebook() ? partner->userVO() : nullptr;
}

bool isOwn(const ChatVO& chat) { return chat.messageWriterUID() == Auth::uid(); }

// The mark is for the last message of a chat between two, and only if this user wrote it.
IconId statusIcon(const ChatVO& chat)
{
    if (!chat.isBetweenTwo() || !chat.messageVO() || !isOwn(chat))
        return IconId::None;
    const QString status = chat.getMsgStatusCode(chat.messageID());
    if (status.isNull() && chat.messageID() < 0)
        return IconId::None; // a notice of this device
    if (status == ChatMessageVO::STATUS_SENDING)
        return IconId::MessageStatusSindionIcon;
    // Whatever is neither sending nor read counts as sent, even a null status if the message's id
    // is not negative.
    return status == ChatMessageVO::STATUS_READ ? IconId::MessageStatusReadIcon : IconId::MessageStatusSentIcon;
}

// "Anna has added Tom" names its writer already.
bool isNotice(const ChatVO& chat)
{
    return chat.messageVO() && chat.messageVO()->typeEnum() == QLatin1String(ChatSystemMsgVO::TYPE_CHAT_SYSTEM);
}

// In a group the writer's name goes before the text, except for one's own messages and notices.
// Line breaks turn into spaces because the row has a single line. The cut comes last, so the name
// counts towards the limit too.
QString preview(ChatVO& chat)
{
    QString text = chat.message();
    if (chat.type() == ChatRoomType::GROUP && !isOwn(chat) && !isNotice(chat))
        if (const QString writer = chat.nameOf(chat.messageWriterUID()); !writer.isEmpty())
            text.prepend(isolated(writer) + ": ");
    text.replace('\n', ' ').replace('\r', ' ');
    return text.size() > longestPreview ? text.left(longestPreview) : text;
}
}

std::vector<ContextAction> ListConversation::getContextActions(const Object& record) const
{
    return ContextCollectionBuilder::forChat(record);
}

void ListConversation::fill(const ListItem& item)
{
    // An item that holds no ChatVO leaves the row without content.
    const auto chat = item.dataAs<ChatVO>();
    if (!chat)
        return;
    const bool isQuestion = chat->type() == ChatRoomType::QUESTION || !chat->questionID().isEmpty();
    const int trash = isQuestion && QuestionsManager::answersDialogOpened ? addTrash() : 0;
    // The badge and the date end here, to the left of the trash button if there is one.
    const int right = width() - trash;

    Person person {.icon = iconOf(*chat),
        .user = partnerOf(*chat),
        .name = chat->isPublicQuestion() ? chat->nameOfAsker() : chat->title()};
    addAvatar(person);
    const double count = addUnread(*chat, right);
    // The date and the badge are placed at different heights but end at the same edge, so the
    // title keeps clear of the wider one, not of their sum. With no trash, a margin of 20, a badge
    // of 30 and a date of 60, it is 80.
    person.right = trash + rightMargin() + std::max(count, addDate(*chat, right));
    const int titleWidth = int(width() - textColumn(person) - person.right);
    // A shortened title is kept together with the width it was made for. A null answer leaves the
    // full name in place, and the text that addName() ends up with is stored below for this width.
    if (const QString known = chat->getTruncatedTitle(titleWidth); !known.isNull())
        person.name = known;
    const auto title = addName(person);
    chat->setTruncatedTitle(title->text(), titleWidth);
    if (chat->message().isEmpty())
        return;
    // Only the badge narrows the preview; the date stands higher, beside the title.
    const auto message = addMessage(*chat, right - textColumn(person) - rightMargin() - count);
    message->setX(textColumn(person) - 2);
    stack(*title, *message);
}

int ListConversation::addTrash()
{
    const int side = Config::FINGER_SIZE();
    const int iconSide = Config::fingers(0.4);
    // The icon is centred in a square one finger wide, while the zone takes the full square and
    // the row's edge. In a square of 100 an icon of 40 starts 30 from the left.
    addIcon(IconId::TrashIcon, width() - side + (side - iconSide) / 2, iconSide, AppTheme::GREY_MEDIUM);
    addZone(HitZoneType::DELETE, width() - side, side);
    return side;
}

double ListConversation::addDate(const ChatVO& chat, int right)
{
    // Nothing is drawn and no width is taken when the row has no uid or no time.
    if (chat.uid().isEmpty() || chat.getTime() == 0)
        return 0;
    const auto date = addText({.text = DateUtils::getComfortDateRepresentation(chat.getPrecenceDate()),
        .size = 0.18 * Config::FINGER_SIZE(),
        .colour = AppTheme::GREY_MEDIUM});
    date->setPosition(int(right - date->textWidth() - rightMargin()) - 2, Config::MARGIN());
    // The right margin is left out, since fill() adds it once for date and badge alike. A date of
    // 50, a margin of 10 and a mark of 22 take 50 + 10 + 22 + 10 = 92.
    double taken = date->textWidth() + Config::MARGIN();
    if (const IconId status = statusIcon(chat); status != IconId::None) {
        const int side = Config::fingers(0.22);
        const auto icon = addIcon(status, date->x() - Config::MARGIN() / 2.0 - side, side);
        icon->setY(int(date->y() + (date->height() - icon->height()) / 2));
        taken += side + Config::MARGIN();
    }
    return taken;
}

double ListConversation::addUnread(const ChatVO& chat, int right)
{
    if (chat.unreaded() <= 0)
        return 0;
    const int size = Config::fingers(0.22);
    const double side = int(1.65 * size);
    const auto count
        = addText({.text = QString::number(chat.unreaded()), .size = double(size), .colour = AppTheme::WHITE});
    // The badge is as wide as it is high until the number needs more. For a size of 22 the side is
    // 36: a text of 12 needs 34 and gets 36, a text of 36 gets 58.
    const double badgeWidth = std::max(side, count->textWidth() + size);
    const double x = int(right - badgeWidth - rightMargin());
    const double y = int(height() * 0.62 - side / 2);
    const auto badge = make<Sprite>();
    badge->graphics().beginFill(badgeColour);
    badge->graphics().drawRoundRect(x, y, badgeWidth, side, 1.3 * size);
    badge->graphics().endFill();
    add(badge);
    count->setPosition(int(x + (badgeWidth - count->textWidth()) / 2) - 2, int(y + (side - count->height()) / 2));
    add(count); // on top
    return badgeWidth + Config::MARGIN();
}

// One line, in which smiles are pictures. What is longer ends in dots.
std::shared_ptr<Node> ListConversation::addMessage(ChatVO& chat, double width)
{
    const int size = int(smallSize());
    const auto dots = make<TextField>();
    dots->setAutoSize(AutoSize::Left);
    dots->setFormat({.font = Config::defaultFontName, .size = double(size), .colour = AppTheme::GREY_MEDIUM});
    dots->setText("...");

    const auto text = make<MegaText>();
    // The dots' width is kept free from the start, so they fit after the first line if the text
    // has to be cut. With 200 to fill and dots of 10 the text wraps at 190.
    text->setText({.width = int(width - dots->textWidth()),
        .text = preview(chat),
        .color = AppTheme::GREY_MEDIUM,
        .size = size,
        .smileSize = 1.2,
        .wasSmile = chat.wasSmile()});
    if (text->getWasSmile())
        chat.setWasSmile(2);

    auto& field = *text->getTextField();
    const TextField::Line first = field.line(0);
    // The row is stacked by this height, so lines below the first do not push the title up.
    // `first` is a copy, which still holds the old measures after the cut below.
    const auto line = make<Line>(first.y + first.height);
    line->addChild(text);
    if (field.lineCount() > 1) {
        // Nothing of the others is left: the ring of an "Å" would reach into this one.
        const int length = int(UI::trimRight(field.lineText(0)).size());
        // The length was taken while the text was still wrapped, as it depends on where the first
        // line ends. Wrapping goes off before the cut so that the remaining text stays on one
        // line.
        field.setWordWrap(false);
        field.cut(length);
        const bool leftwards = field.text().isRightToLeft();
        // Cutting may change the height of the line, for instance when a tall smile was further
        // on. Moving by the difference keeps the baseline: from 15 to 13 means 2 down. In
        // right-to-left text the dots stand at the left and the text makes room for them.
        text->setPosition(leftwards ? dots->textWidth() : 0, baseline(first) - baseline(field.line(0)));
        dots->setPosition(leftwards ? 0 : first.x + first.width - 2, baseline(first) - baseline(dots->line(0)));
        line->addChild(dots);
    }
    // Comes after the cut and the shift, so that it works on the text that stays.
    text->render();
    add(line);
    return line;
}
