/*
 * Draws a gauge of how much of an account limit is used: a ring with a thicker arc, the figures
 * inside it, and an icon with a name below. draw() builds all of it in a temporary sprite, renders
 * that into one bitmap and makes it this picture's own. The width follows from the screen alone,
 * while the radius may shrink to fit the room, and the text and icon shrink with it.
 */
#include "screens/payments/settings/ItemVerificationLimit.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Sprite.h"
#include "screens/payments/settings/SettingText.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"
#include "utils/BaseGraphicsUtils.h"

#include <cmath>
#include <numbers>

namespace {
constexpr double radiusPart = 0.37; // of the width
constexpr double usualRadius = 1.6; // fingers; the figures stand in it
constexpr double leastRadius = 1.1; // with smaller ones
constexpr double nameHeight = 0.5;
constexpr double alarming = 0.8;
// From 110 the ring runs 320 degrees to 430, which is 70. That leaves 40 degrees free around 90,
// straight down as y grows downwards.
constexpr double startAngle = 110; // degrees; the gap points down
constexpr double ringAngle = 320;

struct LimitKind {
    const char* type;
    LangText name;
    IconId icon;
};
constexpr LimitKind limitKinds[] = {
    {AccountLimit::IDENTIFICATION_LIMIT_DEPOSITS, Lang::IDENTIFICATION_LIMIT_DEPOSITS, IconId::IconLimitDeposits},
    {AccountLimit::IDENTIFICATION_LIMIT_WITHDRAWALS, Lang::IDENTIFICATION_LIMIT_WITHDRAWALS,
        IconId::IconLimitWithdrawal},
    {AccountLimit::INCOMING_LIMIT_AMOUNT_1M, Lang::INCOMING_LIMIT_AMOUNT_1M, IconId::IconLimitDollar},
    {AccountLimit::OUTGOING_LIMIT_AMOUNT_1M, Lang::OUTGOING_LIMIT_AMOUNT_1M, IconId::IconLimitGrid},
    {AccountLimit::TOTAL_EQUITY_USD, Lang::TOTAL_EQUITY_USD, IconId::IconLimitDollar},
    {AccountLimit::SELVORIN_INCOMING_LIMIT_AMOUNT_Q, Lang::SELVORIN_INCOMING_LIMIT_AMOUNT_Q, IconId::IconLimitDollar},
};

// The band lies evenly on both sides of the radius: 100 with a thickness of 8 covers 96 to 104.
// Thus the thick arc is centred on the thin ring.
void fillArc(Graphics& graphics, QPointF centre, double radius, double thickness, double degrees, Rgb colour)
{
    constexpr double radian = std::numbers::pi / 180;
    graphics.beginFill(colour);
    BaseGraphicsUtils::drawBand(graphics,
        {
            .centre = centre,
            .startAngle = startAngle * radian,
            .endAngle = (startAngle + degrees) * radian,
            .radius = radius + thickness / 2,
        },
        radius - thickness / 2);
    graphics.endFill();
}

// Smaller on a phone that lies: nobody could see it whole.
double radiusIn(int screenWidth, int room)
{
    const int gap = Config::DOUBLE_MARGIN();
    const int side = Config::FINGER_SIZE();
    const double radius = radiusPart * screenWidth;
    if (2 * radius + 2 * gap <= room)
        return radius;
    // Adds up what addIconAndName() puts below the ring, so a change of its offsets has to be made
    // here too.
    const double below = Config::MARGIN() + 0.3 * side + gap + nameHeight * side;
    // With a finger of 50, a gap of 20, a MARGIN of 10 and a screen 400 wide, the full radius is
    // 148 and needs a room of 336. A room of 300 gives (300 - 40 - 70) / 2 = 95, and one of 160
    // gives the least, 55. The radius never exceeds the one set by the width.
    return std::min(radius, std::max((room - 2 * gap - below) / 2, leastRadius * side));
}

// Centres the picture across only; the caller sets y, which often depends on the rendered height.
std::shared_ptr<Picture> add(Sprite& gauge, QPointF centre, const std::shared_ptr<ImageBitmapData>& bitmap)
{
    const auto picture = make<Picture>(bitmap);
    picture->setX(int(centre.x() - picture->width() / 2));
    gauge.addChild(picture);
    return picture;
}

std::shared_ptr<Picture> addText(Sprite& gauge, QPointF centre, int width, SettingText text)
{
    text.align = Align::Center;
    return add(gauge, centre, text.render(width));
}
}

double ItemVerificationLimit::used() const
{
    return m_limit.maxLimit == 0 ? 0 : double(m_limit.current) / m_limit.maxLimit;
}

Rgb ItemVerificationLimit::colour() const
{
    // A limit of zero alarms as soon as anything is used. Otherwise exactly 80 of 100 is still
    // green and 81 is red.
    const bool isAlarming = m_limit.maxLimit == 0 ? m_limit.current > 0 : used() > alarming;
    return isAlarming ? AppTheme::RED_MEDIUM : AppTheme::GREEN_MEDIUM;
}

// Uses the full radius even where radiusIn() gives a smaller one, so the gauge keeps its width
// whatever the room.
int ItemVerificationLimit::centreX(int screenWidth) { return int(radiusPart * screenWidth) + Config::DOUBLE_MARGIN(); }

void ItemVerificationLimit::drawRing(Graphics& graphics, QPointF centre, double radius) const
{
    fillArc(graphics, centre, radius, std::max(1.0, 0.01 * Config::FINGER_SIZE()), ringAngle, colour());
    // The arc stops at the full ring: 150 of 100 fills 320 degrees, while the figures still say
    // 150%.
    if (used() > 0)
        fillArc(graphics, centre, radius, 0.08 * Config::FINGER_SIZE(), ringAngle * std::min(1.0, used()), colour());
}

void ItemVerificationLimit::addFigures(Sprite& gauge, QPointF centre, int width, double part) const
{
    // Multiplied in 64 bits, as 30 million times 100 would not fit into 32. The division drops the
    // fraction, so 999 of 1000 shows 99%.
    const qint64 percent = m_limit.maxLimit == 0 ? 0 : qint64(m_limit.current) * 100 / m_limit.maxLimit;
    const auto share
        = addText(gauge, centre, width, {QString::number(percent) + '%', part * 0.6, AppTheme::GREY_MEDIUM});
    const auto amount = addText(
        gauge, centre, width, {QStringLiteral("€ ") + QString::number(m_limit.current), part * 0.7, colour(), true});
    const auto most = addText(gauge, centre, width,
        {Lang::textOf + " " + QString::number(m_limit.maxLimit), part * 0.5, AppTheme::GREY_MEDIUM});
    // The amount is centred in the ring first, and the other two are placed from its edges.
    amount->setY(int(centre.y() - amount->height() / 2));
    share->setY(int(amount->y() - part * Config::DOUBLE_MARGIN() - share->height()));
    most->setY(amount->y() + amount->height());
}

// Gives their end.
double ItemVerificationLimit::addIconAndName(Sprite& gauge, QPointF place, int width, double part) const
{
    const auto kind = std::ranges::find_if(
        limitKinds, [this](const LimitKind& known) { return m_limit.type == QLatin1String(known.type); });
    // A type that is not in the table gets neither icon nor name, and the gauge ends at the given
    // place.
    if (kind == std::end(limitKinds))
        return place.y();
    const int side = int(part * Config::FINGER_SIZE());
    // An icon of 50 reaches from 35 above the place to 15 below it, so it stands in the gap of the
    // ring.
    add(gauge, place, makeIcon(kind->icon, side, side, colour()))->setY(int(place.y() - 0.7 * side));
    const auto name = addText(gauge, place, width, {kind->name, 0.36, AppTheme::GREY_DARK, false, true});
    name->setY(int(place.y() + 0.3 * side + Config::DOUBLE_MARGIN()));
    return name->y() + name->height();
}

void ItemVerificationLimit::draw(int screenWidth, int room)
{
    const int gap = Config::DOUBLE_MARGIN();
    const int width = 2 * centreX(screenWidth);
    const double radius = radiusIn(screenWidth, room);
    const QPointF centre(width / 2, radius + 2 * gap);
    // Full size from a radius of 1.6 fingers on; at the least radius of 1.1 it is about 0.69.
    const double part = std::min(1.0, radius / (usualRadius * Config::FINGER_SIZE()));
    const auto gauge = make<Sprite>();
    drawRing(gauge->graphics(), centre, radius);
    addFigures(*gauge, centre, width - gap, part);
    // Nothing of the name may stand beside the next gauge, which shows at the edge.
    const int nameWidth = width - gap - (screenWidth - width);
    // The end becomes the height of the bitmap, so the name has to be rendered before the bitmap
    // is made. On a screen 400 wide with a gap of 20, the gauge is 336 wide and the name gets 336
    // - 20 - 64 = 252.
    const double end = addIconAndName(*gauge, centre + QPointF(0, radius + Config::MARGIN()), nameWidth, part);
    const auto bitmap = make<ImageBitmapData>(
        QStringLiteral("ItemVerificationLimit"), width, int(std::ceil(end)), false, 0xFF000000 | AppTheme::WHITE);
    bitmap->draw(*gauge, {.quality = Quality::High});
    UI::replaceBitmap(*this, bitmap);
}

void ItemVerificationLimit::dispose() { UI::replaceBitmap(*this, nullptr); }
