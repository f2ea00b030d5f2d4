/*
 * Gathers whole-number helpers, text helpers and drawing helpers that share no state. The drawing
 * goes through layers: an outline is added inside a fill, the graphics functions open and close
 * that fill, and the bitmap functions draw into a temporary sprite that is then rendered to
 * pixels. Numbers that come as doubles are first made qint32 by Convert, and the arithmetic after
 * that is done on the whole value.
 */
#include "utils/FastUtils.h"

#include "platform/Graphics.h"
#include "platform/Pixels.h"
#include "platform/Sprite.h"
#include "platform/Stage.h"
#include "utils/Convert.h"

#include <algorithm>
#include <numbers>

namespace {
constexpr int longestValue = 10;

void addOutline(Graphics& graphics, const BoxDrawing& box)
{
    // An inset by a thick border can leave no width or height. Then no inner outline is drawn, and
    // the border fills the box.
    if (box.width > 0 && box.height > 0)
        graphics.drawRoundRect(box.x, box.y, box.width, box.height, box.corner);
}

std::shared_ptr<Pixels> bitmapOf(const Sprite& shape, double width, double height)
{
    // Fractions of a size are cut off: a width of 10.9 gives 10 pixels.
    auto bitmap = make<Pixels>(int(width), int(height));
    bitmap->draw(shape, {.quality = Quality::High});
    return bitmap;
}
}

BoxDrawing BoxDrawing::inset(double thickness) const
{
    // A box 100 wide at x 0, inset by 2, is 96 wide at x 2.
    BoxDrawing box = grown(-thickness);
    box.corner = corner - thickness;
    return box;
}

BoxDrawing BoxDrawing::grown(double thickness) const
{
    // The copy keeps its corner value; inset sets its own afterwards.
    BoxDrawing box = *this;
    box.x -= thickness;
    box.y -= thickness;
    box.width += 2 * thickness;
    box.height += 2 * thickness;
    return box;
}

double FastUtils::toRadians(double degrees) { return degrees * std::numbers::pi / 180; }

qint32 FastUtils::abs(double number)
{
    const qint32 value = Convert::toInt(number);
    // Negating the smallest qint32 would overflow, so it is done unsigned. That one value comes
    // back unchanged and still negative.
    return value < 0 ? qint32(-quint32(value)) : value;
}

qint32 FastUtils::max(qint32 a, qint32 b) { return std::max(a, b); }

double FastUtils::min(double a, double b) { return a < b ? a : b; }

bool FastUtils::isPow2(qint32 number)
{
    const auto bits = quint32(number);
    // A power of two has a single bit, which the lower number lacks: 8 & 7 is 0, but 12 & 11 is 8.
    // Zero would pass that test and is ruled out first.
    return bits != 0 && (bits & (bits - 1)) == 0;
}

// The shift keeps the sign and rounds towards the lower number: -3 becomes -2.
qint32 FastUtils::divTwo(double number) { return Convert::toInt(number) >> 1; }

// Shifted unsigned, so that a large number wraps round instead of overflowing.
qint32 FastUtils::mulTwo(double number) { return qint32(quint32(Convert::toInt(number)) << 1); }

QString FastUtils::getProperties(const std::vector<std::pair<QString, QString>>& properties)
{
    QStringList entries;
    // Entries whose name is empty or one blank are left out. A value of 12 characters keeps its
    // first 10 and gets the dots.
    for (const auto& [name, value] : properties)
        if (!name.isEmpty() && name != QLatin1String(" "))
            entries << name + QLatin1Char(':')
                    + (value.size() > longestValue ? value.left(longestValue) + QLatin1String("...") : value);
    return entries.join(QLatin1String(", "));
}

void FastUtils::addBox(Graphics& graphics, const BoxDrawing& box)
{
    graphics.beginFill(box.colour, box.alpha);
    addOutline(graphics, box);
    graphics.endFill();
}

void FastUtils::drawBoxToGraphics(Graphics& graphics, const BoxDrawing& box)
{
    graphics.clear();
    addBox(graphics, box);
}

void FastUtils::drawBorderBoxToGraphics(Graphics& graphics, const BoxDrawing& box, double thickness, bool innerStroke)
{
    graphics.clear();
    graphics.beginFill(box.colour, box.alpha);
    // Both outlines belong to one fill, so the inner one cuts the hole. For a box 100 wide and a
    // thickness of 2, an inner stroke lies between widths 100 and 96, an outer one between 104 and
    // 100.
    addOutline(graphics, innerStroke ? box : box.grown(thickness));
    addOutline(graphics, innerStroke ? box.inset(thickness) : box);
    graphics.endFill();
}

void FastUtils::drawCircleToGraphics(Graphics& graphics, const CircleDrawing& circle)
{
    graphics.clear();
    graphics.beginFill(circle.colour, circle.alpha);
    graphics.drawCircle(circle.x, circle.y, circle.radius);
    if (circle.innerRadius != 0)
        graphics.drawCircle(circle.x, circle.y, circle.innerRadius);
    graphics.endFill();
}

std::shared_ptr<Pixels> FastUtils::drawCircleBitmap(Rgb colour, int radius, int innerRadius, double alpha)
{
    const auto shape = make<Sprite>();
    // With the centre one radius from both edges, the circle just fits a bitmap two radii wide.
    const auto centre = double(radius);
    drawCircleToGraphics(shape->graphics(),
        {.colour = colour,
            .radius = centre,
            .innerRadius = double(innerRadius),
            .x = centre,
            .y = centre,
            .alpha = alpha});
    return bitmapOf(*shape, 2 * centre, 2 * centre);
}

std::shared_ptr<Pixels> FastUtils::drawBorderBoxToBitmap(
    const BoxDrawing& box, Rgb strokeColour, double thickness, bool innerStroke)
{
    const auto shape = make<Sprite>();
    // Unlike the border drawn into a graphics, this is a full box with the filling laid over it,
    // so a translucent filling lets the stroke colour through. The stroke must come first, because
    // drawBoxToGraphics clears what is there.
    BoxDrawing stroke = innerStroke ? box : box.grown(thickness);
    stroke.colour = strokeColour;
    drawBoxToGraphics(shape->graphics(), stroke);
    addBox(shape->graphics(), innerStroke ? box.inset(thickness) : box);
    return bitmapOf(*shape, box.width, box.height);
}

std::shared_ptr<Pixels> FastUtils::drawBoxToBitmap(const BoxDrawing& box)
{
    const auto shape = make<Sprite>();
    drawBoxToGraphics(shape->graphics(), box);
    return bitmapOf(*shape, box.width, box.height);
}

bool FastUtils::hitTest(const Node& object, double x, double y)
{
    // Only the object's origin is mapped to the stage; its width and height are added as they are.
    // The left and top edges belong to the box, the right and bottom ones don't: from 10 with a
    // width of 5, x may be 10 but not 15.
    const QPointF origin = object.toStage({0, 0});
    const int left = Convert::toInt(origin.x());
    const int top = Convert::toInt(origin.y());
    return x >= left && y >= top && x < left + Convert::toInt(object.width())
        && y < top + Convert::toInt(object.height());
}

bool FastUtils::checkLuhn(const QString& text)
{
    // Goes from the last digit to the first with the factors 1, 2, 1, 2. For "18" the sum is 8 + 2
    // = 10, which passes. Blanks and dashes make the text fail, so callers remove them beforehand;
    // an empty text has the sum 0 and passes.
    int sum = 0;
    int multiplier = 1;
    for (auto character = text.rbegin(); character != text.rend(); ++character) {
        if (*character < QLatin1Char('0') || *character > QLatin1Char('9'))
            return false;
        const int product = (character->unicode() - '0') * multiplier;
        // A product of two digits counts as their sum: 7 * 2 = 14 gives 4 + 1 = 5.
        sum += product >= 10 ? product % 10 + 1 : product;
        multiplier = 3 - multiplier;
    }
    return sum % 10 == 0;
}
