/*
 * Holds the drawing steps that the renderers share: copying icons, carrying an object's look over
 * into a bitmap, and placing it on whole pixels. drawAround leads to draw, which starts from
 * asShown.
 */
#include "gui/lightbox/UILayout.h"

#include "sys/assets/Assets.h"
#include "sys/assets/makeIcon.h"

#include <cmath>

std::shared_ptr<ImageBitmapData> UILayout::ownIcon(IconId icon, double fitWidth, double fitHeight, const QString& name)
{
    // Both sides have to be positive; a box of 40 by 0 gives the natural size.
    const bool fits = fitWidth > 0 && fitHeight > 0;
    const auto shared = fits ? makeIcon(icon, int(fitWidth), int(fitHeight)) : Assets::getAsset(icon, iconColour(icon));
    auto bitmap = make<ImageBitmapData>(name, shared->width(), shared->height());
    bitmap->copyPixels(*shared, shared->rect(), {0, 0});
    return bitmap;
}

PixelsDrawing UILayout::asShown(const Node& object)
{
    // The offset is added after the multiplication, so the object's alpha has to weaken it as
    // well. An alpha of 0.5 turns a colour alpha of 0.8 into 0.4.
    ColourTransform colour = object.colour();
    colour.alpha *= object.alpha();
    colour.alphaOffset *= object.alpha();
    return {.matrix = object.matrix(), .colour = colour, .quality = Quality::High};
}

void UILayout::draw(Pixels& bitmap, const Node& object, QPointF at)
{
    PixelsDrawing drawing = asShown(object);
    // Only the place is replaced; scale and rotation stay in the matrix.
    drawing.matrix.tx = std::round(at.x());
    drawing.matrix.ty = std::round(at.y());
    bitmap.draw(object, drawing);
}

void UILayout::drawAround(Pixels& bitmap, const Node& object, double x, double middle)
{
    draw(bitmap, object, {x, middle - object.height() / 2});
}

void UILayout::drawDropDownArrow(Graphics& field, double right, double fieldHeight, Rgb colour)
{
    // A field height of 50 gives an arrow 7 high and 12 wide, with its top at 21 and its tip at
    // 28.
    const int height = int(0.15 * fieldHeight);
    const int half = int(0.12 * fieldHeight);
    const int top = int((fieldHeight - height) / 2);
    field.beginFill(colour);
    field.moveTo(right, top);
    field.lineTo(right - half, top + height);
    field.lineTo(right - 2 * half, top);
    field.endFill();
}
