/*
 * Draws the outline as short straight lines, corner by corner and clockwise, and fills it with a
 * colour or bitmap. The first lineTo() of each corner also draws the side that leads to it.
 */
#include "shapes/SuperEllipse.h"

#include <cmath>
#include <numbers>

namespace {
// Below 1, so points between the ends move outwards: at 45 degrees 0.707 becomes about 0.766.
constexpr double exponent = 2 / 2.6;
constexpr int step = 5; // degrees

// The power is taken of the absolute value and the sign put back, since a negative base with a
// broken exponent gives no number.
double bent(double part) { return std::copysign(std::pow(std::abs(part), exponent), part); }

// A quarter from the angle on; 0 degrees is right, 90 down.
void drawCorner(Graphics& graphics, QPointF centre, double radius, int from)
{
    // Both ends are included, which makes 19 points for a corner.
    for (int angle = from; angle <= from + 90; angle += step) {
        // Exact at the ends, so that the sides run straight.
        const double cosine = angle % 180 == 90 ? 0 : std::cos(angle * std::numbers::pi / 180);
        const double sine = angle % 180 == 0 ? 0 : std::sin(angle * std::numbers::pi / 180);
        graphics.lineTo(centre.x() + radius * bent(cosine), centre.y() + radius * bent(sine));
    }
}
}

void SuperEllipse::draw(Graphics& graphics, const QRectF& box, double radius, const ShapeFill& fill)
{
    graphics.clear();
    if (fill.bitmap)
        graphics.beginBitmapFill(fill.bitmap, fill.matrix, false, true);
    else
        graphics.beginFill(fill.color);
    if (radius > 0) {
        const QRectF centres = box.adjusted(radius, radius, -radius, -radius);
        // Starts where the left side meets the first corner; the fill closes the outline along
        // that side.
        graphics.moveTo(box.left(), centres.top());
        drawCorner(graphics, centres.topLeft(), radius, 180);
        drawCorner(graphics, {centres.right(), centres.top()}, radius, 270);
        drawCorner(graphics, {centres.right(), centres.bottom()}, radius, 0);
        drawCorner(graphics, {centres.left(), centres.bottom()}, radius, 90);
    } else {
        graphics.drawRect(box.x(), box.y(), box.width(), box.height());
    }
    graphics.endFill();
}
