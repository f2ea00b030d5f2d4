#include "utils/FastUtils.h"

#include "platform/Graphics.h"
#include "utils/Convert.h"

#include <algorithm>

namespace {
void addOutline(Graphics& graphics, const BoxDrawing& box)
{
    if (box.width > 0 && box.height > 0)
        graphics.drawRoundRect(box.x, box.y, box.width, box.height, box.corner);
}
}

BoxDrawing BoxDrawing::inset(double thickness) const
{
    BoxDrawing box = grown(-thickness);
    box.corner = corner - thickness;
    return box;
}

BoxDrawing BoxDrawing::grown(double thickness) const
{
    BoxDrawing box = *this;
    box.x -= thickness;
    box.y -= thickness;
    box.width += 2 * thickness;
    box.height += 2 * thickness;
    return box;
}

qint32 FastUtils::abs(double number)
{
    const qint32 value = Convert::toInt(number);
    return value < 0 ? qint32(-quint32(value)) : value;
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
    addOutline(graphics, innerStroke ? box : box.grown(thickness));
    addOutline(graphics, innerStroke ? box.inset(thickness) : box);
    graphics.endFill();
}

bool FastUtils::checkLuhn(const QString& text)
{
    int sum = 0;
    int multiplier = 1;
    for (auto character = text.rbegin(); character != text.rend(); ++character) {
        if (*character < QLatin1Char('0') || *character > QLatin1Char('9'))
            return false;
        const int product = (character->unicode() - '0') * multiplier;
        sum += product >= 10 ? product % 10 + 1 : product;
        multiplier = 3 - multiplier;
    }
    return sum % 10 == 0;
}
