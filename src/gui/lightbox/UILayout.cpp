#include "gui/lightbox/UILayout.h"

#include "sys/assets/Assets.h"
#include "sys/assets/makeIcon.h"

#include <cmath>

TextField& UILayout::layOut(const Label& label)
{
    TextField& field = *UI::getTextField();
    field.setText({});
    field.setAutoSize(AutoSize::None);
    field.setEditing({.password = label.isPass});
    field.setMultiline(label.multiline);
    field.setWordWrap(label.wordWrap);
    field.setFormat(label.format);
    field.setPosition(0, 0);
    field.setWidth(std::max(1.0, label.width));
    label.isHtml ? field.setHtml(label.text) : field.setText(label.text);
    field.setAutoSize(label.autoSize);
    if (label.autoSize == AutoSize::None)
        field.setHeight(field.textHeight() + 4);
    return field;
}

std::shared_ptr<ImageBitmapData> UILayout::ownIcon(IconId icon, double fitWidth, double fitHeight, const QString& name)
{
    const bool fits = fitWidth > 0 && fitHeight > 0;
    const auto shared = fits ? makeIcon(icon, int(fitWidth), int(fitHeight)) : Assets::getAsset(icon, iconColour(icon));
    auto bitmap = make<ImageBitmapData>(name, shared->width(), shared->height());
    bitmap->copyPixels(*shared, shared->rect(), {0, 0});
    return bitmap;
}

PixelsDrawing UILayout::asShown(const Node& object)
{
    ColourTransform colour = object.colour();
    colour.alpha *= object.alpha();
    colour.alphaOffset *= object.alpha();
    return {.matrix = object.matrix(), .colour = colour, .quality = Quality::High};
}

void UILayout::draw(Pixels& bitmap, const Node& object, QPointF at)
{
    PixelsDrawing drawing = asShown(object);
    drawing.matrix.tx = std::round(at.x());
    drawing.matrix.ty = std::round(at.y());
    bitmap.draw(object, drawing);
}

void UILayout::drawAround(Pixels& bitmap, const Node& object, double x, double middle)
{
    draw(bitmap, object, {x, middle - object.height() / 2});
}
