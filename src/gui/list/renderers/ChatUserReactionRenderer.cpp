/*
 * Draws a person with avatar, name, count of messages and two numbers of likes. fill() works from
 * the right: the likes are placed first, and where the second number begins limits the texts. The
 * two subclasses only choose which number is red.
 */
#include "gui/list/renderers/ChatUserReactionRenderer.h"

#include "gui/components/PersonAvatar.h"
#include "gui/list/ListItem.h"
#include "langs/Lang.h"
#include "vo/chat/QuestionUserReactions.h"

namespace {
constexpr const char* pictureField = "avatar";
constexpr Rgb likesRed = AppTheme::RED_MEDIUM;
constexpr Rgb likesGrey = 0xA5AFB8;

int radius() { return Config::fingers(0.46); }
int heart() { return Config::fingers(0.3); }
double textSize() { return 0.3 * Config::FINGER_SIZE(); }
double avatarX() { return 0.75 * Config::DOUBLE_MARGIN(); }
double textX() { return 1.5 * Config::DOUBLE_MARGIN() + 2 * radius(); }
double rightOfAll() { return Config::DOUBLE_MARGIN(); }
double rightOfMine() { return 1.7 * Config::FINGER_SIZE() - heart(); }
}

int ChatUserReactionRenderer::getHeight(ListItem& item, int)
{
    // A record of another kind gets a lower row, which fill() leaves empty.
    return item.dataAs<QuestionUserReactions>() ? Config::fingers(1.3) : Config::FINGER_SIZE_DOT_75();
}

std::shared_ptr<Node> ChatUserReactionRenderer::getView(ListItem& item, int height, int width, bool highlight)
{
    // The picture has to be named before the row is drawn, as fill() asks the item for it.
    item.addImageFieldForLoading(pictureField);
    return TextRow::getView(item, height, width, highlight);
}

double ChatUserReactionRenderer::addLikes(int likes, double right, bool isSorting)
{
    const Rgb colour = isSorting ? likesRed : likesGrey;
    // Measured from the right edge: in a width of 400, with right 20 and a heart of 30, the heart
    // starts at 350. A number 40 wide with a margin of 10 then starts at 350 - 4 - 40 - 2 = 304.
    const double x = width() - right - heart();
    addIcon(IconId::HeartFill, x, heart(), colour);
    const auto number = addText({.text = QString::number(likes), .size = textSize(), .colour = colour});
    number->setX(int(x - 0.4 * Config::MARGIN() - number->textWidth() - 2));
    return number->x();
}

void ChatUserReactionRenderer::fill(const ListItem& item)
{
    const auto person = item.dataAs<QuestionUserReactions>();
    if (!person)
        return;
    addLikes(person->all, rightOfAll(), isSortedByAll());
    // Turns that start into a distance from the right edge plus a margin: 400 + 10 - 304 = 106, so
    // the texts end at 294.
    const double right = width() + Config::MARGIN() - addLikes(person->mine, rightOfMine(), !isSortedByAll());

    // Used for the avatar as well, so neither shows the username of somebody in secret mode.
    const QString name = person->secretMode ? QString(Lang::secretTitle) : person->username;
    const auto upper = addText({.text = name, .x = textX(), .right = right, .size = textSize()});
    const auto lower = addText({.text = QString::number(person->totalMessages) + ' ' + Lang::messages,
        .x = textX(),
        .right = right,
        .size = 0.26 * Config::FINGER_SIZE(),
        .colour = likesGrey});
    stack(*upper, *lower);

    const auto avatar = PersonAvatar::draw({
        .radius = double(radius()),
        .picture = item.getLoadedImage(pictureField),
        .name = name,
        .icon = person->secretMode ? IconId::IncognitoAvatar : IconId::None,
        .emptyFace = IconId::None,
        .letterSize = 0.5 * Config::FINGER_SIZE(),
    });
    avatar->setPosition(avatarX(), int((height() - 2 * radius()) / 2));
    add(avatar);
}
