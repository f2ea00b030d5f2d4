/*
 * Turns a row's text into a transparent bitmap through UI::renderText, with truncation on and the
 * room as its width.
 */
#include "gui/button/RowLabel.h"

#include "gui/lightbox/UI.h"

std::shared_ptr<ImageBitmapData> RowLabel::render(const QString& text, double room, int fontSize, Rgb colour)
{
    return UI::renderText({
        .text = text,
        .width = room,
        .multiline = false,
        .align = Align::Left,
        .fontSize = double(fontSize),
        .textColor = colour,
        .isTransparent = true,
        .truncate = true,
    });
}
