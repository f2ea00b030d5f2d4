#include "gui/button/RowLabel.h"

#include "gui/lightbox/UI.h"
#include "utils/TextUtils.h"

std::shared_ptr<ImageBitmapData> RowLabel::render(const QString& text, double room, int fontSize, Rgb colour)
{
    TextLook look {
        .text = text,
        .width = room,
        .multiline = false,
        .align = Align::Left,
        .fontSize = double(fontSize),
        .textColor = colour,
        .isTransparent = true,
    };
    const auto whole = UI::renderText(look);
    TextField& field = *UI::getTextField();
    if (field.width() <= room)
        return whole;
    UI::disposeBMD(whole);
    field.setAutoSize(AutoSize::None);
    field.setWidth(room);
    TextUtils::truncate(field);
    look.text = field.text();
    return UI::renderText(look);
}
