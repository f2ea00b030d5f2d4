/*
 * Builds an avatar as a stack of layers: the face at the bottom, the marks over it and the
 * presence dot on top. draw() asks drawFace() for the first kind of face that can be had, and adds
 * the other layers only if the look asks for them. Letter faces are shared between avatars through
 * a cache; the rest is made anew for each call.
 */
#include "gui/components/PersonAvatar.h"

#include "gui/lightbox/UI.h"
#include "gui/tabs/MainColors.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/theme/AppTheme.h"
#include "sys/usersManager/UsersManager.h"

#include <QCache>

#include <numbers>

namespace {
struct PresenceColour {
    const char* status;
    Rgb colour;
};
constexpr Rgb online = MainColors::GREEN_LIGHT;
// Somebody online with a status not listed here gets the plain online colour.
constexpr PresenceColour presences[] = {{"away", MainColors::YELLOW_LIGHT}, {"dnd", MainColors::RED_LIGHT}};

constexpr IconId ratings[]
    = {IconId::PayRating1, IconId::PayRating2, IconId::PayRating3, IconId::PayRating4, IconId::PayRating5};

void drawDisc(Graphics& graphics, QPointF centre, double radius, Rgb colour)
{
    graphics.beginFill(colour);
    graphics.drawCircle(centre.x(), centre.y(), radius);
    graphics.endFill();
}

// Each row of a chat shows one: those of the last people are kept.
std::shared_ptr<ImageBitmapData> letterFace(const QString& letter, const PersonAvatar::Look& look)
{
    constexpr int mostFaces = 100;
    // The cache owns the shared pointers, not the bitmaps: a face that is pushed out lives on in
    // the avatars that still show it.
    static auto* faces = new QCache<QString, std::shared_ptr<ImageBitmapData>>(mostFaces);
    const Rgb ground = AppTheme::getColorFromPallete(look.name);
    // Holds all that the rendering depends on, with the ground colour in place of the name. Two
    // people with the same letter and ground share one bitmap.
    const QString key = QStringLiteral("%1 %2 %3 %4").arg(letter).arg(ground).arg(look.radius).arg(look.letterSize);
    if (const auto* known = faces->object(key); known && !(*known)->isDisposed())
        return *known;
    const auto face = UI::renderLetterAvatar(letter, look.letterSize, look.radius, ground);
    // Takes the place of a disposed face under the same key.
    faces->insert(key, new std::shared_ptr(face));
    return face;
}

std::shared_ptr<Node> drawFace(const PersonAvatar::Look& look)
{
    const double side = 2 * look.radius;
    if (look.icon != IconId::None)
        return make<Picture>(makeIcon(look.icon, side, side));
    if (look.picture && !look.picture->isFree()) {
        const auto circle = make<Sprite>();
        ImageManager::drawGraphicCircleImage(circle->graphics(), look.radius, look.picture);
        return circle;
    }
    const QString letter = look.name.left(1).toUpper();
    if (AppTheme::isLetterSupported(letter))
        return make<Picture>(letterFace(letter, look));
    return look.emptyFace == IconId::None ? nullptr : make<Picture>(makeIcon(look.emptyFace, side, side));
}

void drawPresence(Sprite& avatar, const PersonAvatar::Look& look)
{
    // Comes before the return below, so that somebody who is offline now is watched as well.
    UsersManager::registrateUserUID(look.presenceOf);
    const auto status = UsersManager::isOnline(look.presenceOf);
    if (!status || !status->online)
        return;
    const auto found = std::find_if(std::begin(presences), std::end(presences),
        [&](const PresenceColour& one) { return status->status == one.status; });
    const int outer = int(look.dotRadius > 0 ? look.dotRadius : 0.22 * look.radius);
    const double angle = look.dotAngle * std::numbers::pi / 180;
    // The origin is the avatar's top left corner and y grows downwards. A radius of 50 and 32
    // degrees give about (92, 76), on the rim at the lower right.
    const QPointF place = QPointF(1 + std::cos(angle), 1 + std::sin(angle)) * look.radius;
    const auto dot = make<Sprite>();
    drawDisc(dot->graphics(), place, outer, AppTheme::WHITE);
    // The smaller disc leaves a white ring: an outer radius of 11 gives an inner one of 8.
    drawDisc(dot->graphics(), place, int(0.8 * outer), found == std::end(presences) ? online : found->colour);
    avatar.addChild(dot);
}
}

std::shared_ptr<Sprite> PersonAvatar::draw(const Look& look)
{
    const auto avatar = make<Sprite>();
    if (const auto face = drawFace(look))
        avatar->addChild(face);
    // Few people bear one at a time, so they would tell who hides behind a mask.
    if (look.marksOf && look.icon != IconId::IncognitoAvatar)
        avatar->addChild(marks(*look.marksOf, look.radius));
    if (!look.presenceOf.isEmpty())
        drawPresence(*avatar, look);
    return avatar;
}

std::shared_ptr<Sprite> PersonAvatar::marks(const UserVO& user, double radius)
{
    const auto marks = make<Sprite>();
    // Each icon is as large as the whole avatar and brings its own place within it, so all of them
    // lie at the origin.
    const auto add = [&](IconId icon) { marks->addChild(make<Picture>(makeIcon(icon, 2 * radius, 2 * radius))); };
    if (UsersManager::checkForToad(user.uid()))
        add(IconId::ToadIcon);
    else if (user.missMV())
        add(IconId::CrownIcon);
    if (user.payRating() > 0)
        add(ratings[std::min<std::size_t>(user.payRating(), std::size(ratings)) - 1]);
    if (user.banRavloVO())
        add(IconId::JailIcon);
    return marks;
}
