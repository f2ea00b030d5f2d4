/*
 * Lays out a news card from the top down and gives its size. One Post passes through the title,
 * text and link steps, each of which adds its part and moves the running height in it, so their
 * order is the order on the card. Measuring and painting share that path, which keeps both at the
 * same size; only a painting pass goes on to the picture, the ground and the balloon zone. These
 * come last because they need the final header and height.
 */
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererNews.h"

#include "Config.h"
#include "gui/list/ListItem.h"
#include "platform/TextField.h"
#include "shapes/RoundedFill.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"
#include "type/HitZoneType.h"
#include "utils/TextUtils.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/chat/NewsMessageVO.h"

namespace {
constexpr const char* PICTURE = "imageThumbURLWithKey";
constexpr Rgb headerColour = 0x232B36;
constexpr Rgb squareColour = AppTheme::GREY_MEDIUM;
constexpr Rgb textColour = 0x999999;
constexpr Rgb pillColour = 0xE7F0FF;
constexpr Rgb linkColour = 0x3498DB;
constexpr int titleLines = 3;
constexpr int textLines = 6;
constexpr int textLinesOfSquare = 5;
constexpr int longestHost = 253; // characters, of any that exists
constexpr double shadeFrom = 200.0 / 255;
constexpr double shadeFull = 240.0 / 255;
constexpr double shadeAlpha = 0.4;
constexpr double placeholderAlpha = 0.15;

int margin() { return Config::fingers(0.25); }
int step() { return Config::fingers(0.13); }
// A host's end says whose it is.
void keepEnd(TextField& host, double room)
{
    // The bare end is kept apart from the field's text, so the dots don't pile up: "abcd.com"
    // becomes "...bcd.com", then "...cd.com". The width is measured again after each cut, and the
    // loop also stops when no letters are left.
    for (QString end = host.text(); host.width() > room && !end.isEmpty();) {
        end.remove(0, 1);
        host.setText("..." + end);
    }
}

// This is the radius. The rounded shapes below take the whole ellipse, hence their 2 * corner().
double corner() { return std::ceil(0.1 * Config::FINGER_SIZE()); }
}

// Holds only a reference to the news, so it must not outlive the pointer in layOut. isSquare and
// hasPicture are computed from news, which therefore has to stay declared before them.
struct ChatMessageRendererNews::Post {
    const NewsMessageVO& news;
    int width;
    bool isSquare = news.type == NewsMessageVO::TYPE_INSTAGRAM;
    bool hasPicture = !news.image.isEmpty();
    int header = 0; // its height
    int y = 0; // where the next part stands
    int textWidth() const { return width - 2 * margin(); }
};

QSize ChatMessageRendererNews::layOut(const Message& message, int maxWidth, ListItem* item)
{
    setBubbleColour(AppTheme::WHITE);
    const auto news = message->systemMessageVO() ? message->systemMessageVO()->newsVO() : nullptr;
    if (!news)
        return {};
    Post post {*news, maxWidth};
    // A square post has a header as high as the card is wide, with or without a picture. Without
    // either the header stays 0 here, and layOutTitle makes one of its own height.
    if (post.isSquare)
        post.header = maxWidth;
    else if (post.hasPicture)
        post.header = Config::fingers(2.2);
    post.y = post.header + step();
    layOutTitle(post);
    layOutText(post);
    layOutLink(post);
    // Each part leaves a gap behind it in y already, so only half a step is added at the bottom.
    const QSize size(maxWidth, post.y + step() / 2);
    if (!paints())
        return size;
    // There may be no item, or a picture that is not loaded yet or already disposed of; then a
    // square post gets a faint icon and other posts keep the plain header.
    if (const auto picture = item ? item->getLoadedImage(PICTURE) : nullptr; picture && !picture->isDisposed()) {
        addBelow(drawPicture(post, picture));
    } else if (post.isSquare) {
        const int icon = Config::fingers(0.8);
        // The header is a square, so one offset centres the icon both ways: 400 wide with an icon
        // of 48 gives 176.
        addIcon({IconId::PictureServiceIcon, icon, {}, placeholderAlpha}, QPointF(1, 1) * ((maxWidth - icon) / 2));
    }
    // The ground is opaque over the whole card, so it has to end up beneath the picture and goes
    // in after it.
    addBelow(drawGround(post, size.height()));
    addZone(zone(HitZoneType::BALLOON, QRectF({}, size)));
    return size;
}

// Cuts twice: first the source, which bounds the markup to be parsed, then the characters that are
// left to show once the tags are gone.
std::shared_ptr<TextField> ChatMessageRendererNews::makeText(const Post& post, const QString& text, const Line& look)
{
    Line line = look;
    line.wrapWidth = post.textWidth();
    const auto field = makeLine(line);
    field->setHtml(text.left(longestText));
    if (field->text().size() > longestWords)
        field->cut(longestWords);
    return field;
}

// In a header that exists, the title stands on its bottom edge, a step above it, and y stays.
// Otherwise the title sets both: with a step of 10 and a height of 40 the header becomes 65 and
// the text begins at 70.
void ChatMessageRendererNews::layOutTitle(Post& post)
{
    if (post.news.title.isEmpty())
        return;
    const auto title = makeText(post, post.news.title, {.size = 0.3});
    keepLines(*title, titleLines, false);
    const int height = int(std::ceil(title->height()));
    if (post.header > 0) {
        add(title, QPointF(margin(), post.header - height - step()));
        return;
    }
    add(title, QPointF(margin(), step()));
    post.header = int(height + 2.5 * step());
    post.y = height + 3 * step();
}

void ChatMessageRendererNews::layOutText(Post& post)
{
    if (post.news.text.isEmpty())
        return;
    const auto text = makeText(post, post.news.text, {.size = 0.24, .colour = textColour});
    keepLines(*text, post.isSquare ? textLinesOfSquare : textLines, true);
    add(text, QPointF(margin(), post.y));
    post.y += int(std::ceil(text->height())) + step();
}

// A pill with the name of the page's host.
void ChatMessageRendererNews::layOutLink(Post& post)
{
    const QString name = TextUtils::getServerName(post.news.link).right(longestHost);
    if (name.isEmpty())
        return;
    const int inset = Config::fingers(0.2);
    const int height = Config::fingers(0.5);
    const int icon = Config::fingers(0.25);
    const auto host = makeLine({.text = name, .colour = linkColour});
    // Three insets are shared out as one before the icon, a half between icon and name, and one
    // and a half after it. With an inset of 20, an icon of 25 and a name of 100 the pill is 185
    // wide, and the name runs from 55 to 155.
    keepEnd(*host, post.textWidth() - 3 * inset - icon);
    const QRectF pill(margin(), post.y, host->width() + 3 * inset + icon, height);
    addBox({.place = pill, .colour = pillColour, .corner = double(height)});
    addIcon({IconId::LinksIcon, icon}, QPointF(margin() + inset, post.y + (height - icon) / 2));
    add(host, QPointF(int(margin() + 1.5 * inset) + icon, int(post.y + (height - host->height()) / 2)));
    const int around = Config::MARGIN();
    addZone(zone(HitZoneType::OPEN_NEWS, pill.adjusted(-around, -around, around, around)));
    post.y += int(height + 1.3 * step());
}

std::shared_ptr<Sprite> ChatMessageRendererNews::drawGround(const Post& post, int height) const
{
    const auto ground = make<Sprite>();
    Graphics& pen = ground->graphics();
    const auto fill = [&](Rgb colour, double from, double to) {
        pen.beginFill(colour);
        pen.drawRoundRect(0, from, post.width, to - from, 2 * corner());
        pen.endFill();
    };
    fill(AppTheme::WHITE, 0, height);
    if (post.header > 0) {
        const Rgb colour = post.isSquare ? squareColour : headerColour;
        fill(colour, 0, post.header);
        // Rounding the header also rounds its lower corners; this strip, as high as the radius,
        // fills them again so that it meets the white part in a straight line.
        pen.fillRect(0, post.header - corner(), post.width, corner(), colour); // square below
    }
    return ground;
}

std::shared_ptr<Sprite> ChatMessageRendererNews::drawPicture(
    const Post& post, const std::shared_ptr<ImageBitmapData>& picture) const
{
    const QRectF header(0, 0, post.width, post.header);
    const auto view = make<Sprite>();
    // Both functions must keep the same signature, since one pointer stands for either.
    const auto photo = make<Sprite>();
    // The text follows below, but for a square post, which the picture fills.
    const auto fill = post.isSquare ? &RoundedFill::picture : &RoundedFill::header;
    fill(photo->graphics(), picture, header, 2 * corner());
    view->addChild(photo);
    if (!post.isSquare) {
        photo->setColour({.red = 0.5, .green = 0.5, .blue = 0.5});
        return view;
    }
    const auto shade = make<Sprite>();
    // The stops are shares of the whole header, though only its lower part is drawn. In a header
    // of 510 the shade begins at 400 with nothing, is full at 480 and stays so to the bottom.
    shade->graphics().beginLinearFill(
        {}, header.bottomLeft(), {{0, 0, shadeFrom}, {0, shadeAlpha, shadeFull}, {0, shadeAlpha, 1}});
    shade->graphics().drawRect(0, shadeFrom * post.header, post.width, (1 - shadeFrom) * post.header);
    shade->graphics().endFill();
    view->addChild(shade);
    return view;
}
