/*
 * Draws a picture, video or puzzle message as a square tile of side m_side. layOut answers a
 * measuring pass with the size alone; when painting it looks up the thumbnail and picks the
 * drawing by file type. The draw methods add their parts from back to front, so their order
 * decides what covers what. m_hasPicture and m_isReady are set only while painting, and until the
 * next paint animatedZone and isReadyToDisplay report what the last one found.
 */
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererImage.h"

#include "Config.h"
#include "gui/list/ListItem.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "platform/TextField.h"
#include "shapes/RoundedFill.h"
#include "sys/assets/makeIcon.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"
#include "type/HitZoneType.h"
#include "utils/BaseGraphicsUtils.h"
#include "utils/Convert.h"
#include "utils/TextUtils.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/chat/PuzzleMessageVO.h"
#include "vo/chat/VideoMessageVO.h"

#include <numbers>

namespace {
// Both the bitmap lookup and the zone reported by animatedZone go by this key, so the two speak of
// the same picture.
constexpr const char* THUMB = "imageThumbURLWithKey";
constexpr Rgb failed = 0xD5503F;
constexpr Rgb resendGround = 0x75BB25;
constexpr Rgb paidGround = 0x79BF41;
constexpr double trackAlpha = 0.2;
constexpr double litAlpha = 0.7;
constexpr double spentAlpha = 0.5; // of a button that has done its work
constexpr double edgeAlpha = 0.15; // sets a pale picture off from the frame
constexpr int edge = 2;
constexpr int spinnerArcs = 8;
constexpr double arcDegrees = 20;

int border() { return Config::fingers(0.1); }

double radians(double degrees) { return degrees * std::numbers::pi / 180; }

// Gives null for a thumbnail that is not loaded or already disposed; the draw methods take that as
// the cue for a placeholder. The key comes from the chat open now, not from the message.
std::shared_ptr<ImageBitmapData> thumbIn(const ListItem& item)
{
    const auto picture = item.getLoadedImage(THUMB);
    if (!picture || picture->isDisposed())
        return nullptr;
    // Old pictures come cut into tiles.
    if (const auto chat = ChatManager::getCurrentChat(); chat && !chat->imageKey().empty())
        picture->decrypt(chat->imageKey());
    return picture;
}
}

QSize ChatMessageRendererImage::layOut(const Message& message, int maxWidth, ListItem* item)
{
    m_side = maxWidth;
    const QSize tile(m_side, m_side);
    // The size does not depend on the picture, so measuring needs no lookup and leaves both flags
    // as they were.
    if (!paints())
        return tile;
    const Bitmap picture = item ? thumbIn(*item) : nullptr;
    m_hasPicture = m_isReady = bool(picture);
    setBubbleColour(AppTheme::WHITE);

    const auto& payload = message->systemMessageVO();
    const QString fileType = payload ? payload->fileType() : QString();
    if (fileType == ChatSystemMsgVO::FILETYPE_VIDEO) {
        drawVideo(*payload, picture, message->isOwn());
    } else if (fileType == ChatSystemMsgVO::FILETYPE_PUZZLE_CRYPTED) {
        // A puzzle tile never reports itself ready, even with its picture loaded; m_hasPicture
        // still tells that there is one.
        m_isReady = false;
        drawPuzzle(*payload, picture);
    } else {
        drawPicture(picture, IconId::PhotoShotIcon);
    }
    // Covers the whole tile, and so overlaps the smaller zones that the drawing above may have
    // added.
    addZone(zone(HitZoneType::BALLOON, QRectF({}, tile)));
    return tile;
}

QRectF ChatMessageRendererImage::pictureBox() const
{
    // With a side of 300 and a border of 6 this is a square of 288 that starts at (6, 6).
    return QRectF(0, 0, m_side, m_side).adjusted(border(), border(), -border(), -border());
}

// A frame in the bubble's colour, and in it the picture or what stands for it.
void ChatMessageRendererImage::drawPicture(const Bitmap& picture, IconId placeholder, Shade shade)
{
    const QRectF inside = pictureBox();
    const double corner = textBoxRadius();
    const auto frame = make<Sprite>();
    frame->graphics().beginFill(getBackColor());
    frame->graphics().drawRoundRect(0, 0, m_side, m_side, 2 * corner);
    frame->graphics().drawRoundRect(inside.x(), inside.y(), inside.width(), inside.height(), 2 * corner);
    frame->graphics().endFill();
    add(frame, {});

    const int icon = Config::FINGER_SIZE();
    // The icon stands in only for a missing picture. With IconId::None, as drawPuzzle passes it,
    // the frame then stays empty.
    if (placeholder != IconId::None && !picture)
        addIcon({placeholder, icon, AppTheme::BLACK, 0.4}, centred(icon));
    if (!picture)
        return;
    const auto tile = make<Sprite>();
    RoundedFill::picture(tile->graphics(), picture, inside, corner);
    // A stroke lies half on each side of its path. Moving the path in by half the width, 1 of 2,
    // keeps the whole line on the picture.
    tile->graphics().lineStyle(edge, AppTheme::BLACK, edgeAlpha);
    tile->graphics().drawRoundRect(
        inside.x() + edge / 2, inside.y() + edge / 2, inside.width() - edge, inside.height() - edge, corner);
    // Acts on the picture's own sprite, so the frame, which is a separate one, keeps its colour.
    if (shade == Shade::Dark)
        tile->setColour({.red = 0.4, .green = 0.4, .blue = 0.4});
    add(tile, {});
}

void ChatMessageRendererImage::drawVideo(const ChatSystemMsgVO& payload, const Bitmap& picture, bool isOwn)
{
    const auto video = payload.videoVO();
    // Without video data there is no state to show, and without a thumbnail the tile is just the
    // icon: no failure mark, progress or buttons in either case.
    if (!video || !picture) {
        drawPicture(picture, IconId::VideoIcon);
        return;
    }
    // An error or rejection counts only while the video is not loaded; once loaded it is shown as
    // playable whatever the other flags say.
    const bool hasFailed = !video->loaded && (video->error || video->rejected);
    // Has to come before drawPicture, which reads the bubble's colour when it fills the frame.
    if (hasFailed)
        setBubbleColour(failed);
    drawPicture(picture, IconId::VideoIcon, video->loaded ? Shade::None : Shade::Dark);
    // For the sender an error outranks a rejection: with both set he reads the error text and has
    // nothing to tap. The empty label for the receiver leaves just the icon.
    if (hasFailed) {
        // Only who sent it can send it again.
        if (!isOwn)
            drawFailure({});
        else if (video->error)
            drawFailure({Lang::textError});
        else
            drawFailure({Lang::sendAgain, resendGround, 1, HitZoneType::RESEND});
        return;
    }

    if (video->duration > 0)
        addPill({TextUtils::formatTime(video->duration)}, QPoint(Config::DOUBLE_MARGIN(), Config::DOUBLE_MARGIN()));
    if (!video->loaded) {
        drawUpload(video->percent, video->encodeProgress);
        return;
    }
    addIcon({IconId::PlayVideoButton, Config::FINGER_SIZE()}, centred(Config::FINGER_SIZE()));
    const int save = Config::fingers(0.8);
    const QPointF place(Config::DOUBLE_MARGIN(), m_side - save - Config::DOUBLE_MARGIN());
    // When saving is not available the icon keeps its place at half strength but gets no zone of
    // its own.
    addIcon({IconId::DownloadIcon, save, {}, video->saveAvaliable ? 1 : spentAlpha}, place);
    if (video->saveAvaliable)
        addZone(zone(HitZoneType::SAVE, QRectF(place, QSizeF(save, save))));
}

// A ring that fills, or a spinner while nothing has left yet, and the cross that stops it.
void ChatMessageRendererImage::drawUpload(double percent, quint32 step)
{
    const auto ring = make<Sprite>();
    Graphics& pen = ring->graphics();
    const auto arc = [&](double from, double to, double alpha) {
        pen.lineStyle(0.1 * Config::FINGER_SIZE(), AppTheme::WHITE, alpha);
        BaseGraphicsUtils::drawCircleSegment(
            pen, {.startAngle = radians(from), .endAngle = radians(to), .radius = 0.5 * Config::FINGER_SIZE()});
    };
    // Despite its name, percent is used as an angle in degrees: 90 lights a quarter of the ring,
    // and anything above 360 is held to a full one.
    if (percent > 0) {
        arc(0, 360, trackAlpha);
        arc(0, std::min(percent, 360.0), litAlpha);
    } else {
        // Eight arcs of 20 degrees start 45 apart, and step chooses the bright one: step 10 gives
        // 10 % 8 = 2, the arc from 90 to 110. The spinner moves only when the tile is painted
        // again with another step.
        for (int i = 0; i < spinnerArcs; ++i)
            arc(45 * i, 45 * i + arcDegrees, i == int(step % spinnerArcs) ? litAlpha : trackAlpha);
    }
    add(ring, QPointF(m_side / 2.0, m_side / 2.0));

    const int cross = Config::fingers(0.5);
    addIcon({IconId::RejectIcon, cross}, centred(cross));
    // The zone is a full finger wide, twice the cross, so a tap on the ring cancels too.
    const double finger = Config::FINGER_SIZE();
    addZone(zone(HitZoneType::CANCEL, QRectF(centred(finger), QSizeF(finger, finger))));
}

void ChatMessageRendererImage::drawFailure(const Label& label)
{
    const int side = Config::fingers(1.2);
    // Puts the icon's middle at 0.4 of the side, which leaves room for the pill: with a side of
    // 300 and an icon of 72 the top is 120 - 36 = 84.
    const double top = int(0.4 * m_side - side / 2.0);
    addIcon({IconId::ErrorYellowIcon, side}, QPointF(centred(side).x(), top));
    if (label.text.isEmpty())
        return;
    // Measures the pill before it exists, in order to centre it. The sum must match the width
    // addPill computes, or the pill will stand off centre.
    const int width = int(makeLine({.text = label.text})->width()) + Config::DOUBLE_MARGIN();
    const QRect pill = addPill(label, QPoint((m_side - width) / 2, int(top + side + Config::DOUBLE_MARGIN())));
    if (label.zone)
        addZone(zone(label.zone, pill));
}

QRect ChatMessageRendererImage::addPill(const Label& label, QPoint place)
{
    const auto line = makeLine({.text = label.text});
    const QSize size(int(line->width()) + Config::DOUBLE_MARGIN(), int(line->height()) + Config::DOUBLE_MARGIN());
    const QRect box(place, size);
    addBox({.place = box, .colour = label.ground, .corner = double(Config::MARGIN()), .alpha = label.alpha});
    add(line, place + QPoint(Config::MARGIN(), Config::MARGIN()));
    return box;
}

// The picture shows only through the piece's outline.
void ChatMessageRendererImage::drawPuzzle(const ChatSystemMsgVO& payload, const Bitmap& picture)
{
    const auto puzzle = payload.puzzleVO();
    if (!puzzle) {
        drawPicture(picture, IconId::None);
        return;
    }
    // On a small tile both sizes are held to the side: with a finger of 60 and a side of 150 the
    // piece gets 150 instead of 180.
    const int side = std::min(3 * Config::FINGER_SIZE(), m_side);
    const int backSide = std::min(Config::fingers(3.2), m_side);
    addIcon({IconId::PuzzleBack, backSide}, centred(backSide));
    if (picture) {
        const auto piece = make<ImageBitmapData>(QStringLiteral("PuzzlePiece"), side, side);
        const auto cover = make<Sprite>();
        // Shifted back by the piece's own place, so the piece shows the part of the picture that
        // lies behind it in the tile. With a side of 300, a piece of 180 and a border of 6 the
        // picture starts at 6 - 60 = -54. It must be drawn before the outline is cut, since the
        // cut works on what the bitmap holds.
        RoundedFill::picture(cover->graphics(), picture, pictureBox().translated(-centred(side)), 0);
        piece->draw(*cover);
        piece->cutOut(*makeIcon(IconId::PuzzleIcon, side, side));
        add(make<Picture>(piece), centred(side));
    }

    // Stands outside the check for the picture, so the price is shown while the thumbnail is still
    // missing.
    drawPrice(Convert::numberText(puzzle->amount) + ' ' + puzzle->currency.left(longestCurrency), puzzle->isPaid);
}

void ChatMessageRendererImage::drawPrice(const QString& price, bool isPaid)
{
    const int inset = Config::MARGIN();
    const int topInset = int(0.7 * Config::MARGIN());
    const int mark = Config::fingers(0.33);
    // A paid price starts further right to make room for the tick: with an inset of 10 and a mark
    // of 20, at 40 instead of 10.
    const int textX = inset + (isPaid ? mark + inset : 0);
    const auto line = makeLine({.text = price});
    const int width = int(textX + line->width() + 1.5 * inset);
    const int height = int(line->height()) + 2 * topInset;
    // Starts at the middle of the tile, but a long price moves left so that it ends at the right
    // edge: with a side of 300 and a width of 200 it starts at 100, not 150.
    const QPoint place(std::min(m_side / 2, m_side - width), int(m_side - 4.5 * Config::MARGIN() - height));
    addBox({.place = QRectF(place, QSizeF(width, height)),
        .colour = isPaid ? paidGround : AppTheme::RED_MEDIUM,
        .corner = double(height)});
    if (isPaid)
        addIcon({IconId::acceptButtonIcon, mark, AppTheme::WHITE}, place + QPoint(inset, (height - mark) / 2));
    add(line, place + QPoint(textX, topInset));
}

std::optional<AnimatedZoneVO> ChatMessageRendererImage::animatedZone() const
{
    // The place is taken from where this renderer stands now, so it is right only once the
    // renderer has been positioned. The zone is reported without a picture too, with the last
    // value false.
    return AnimatedZoneVO {THUMB, QRect(int(x()), int(y()), m_side, m_side), m_hasPicture};
}
