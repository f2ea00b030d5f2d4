/*
 * Turns a text and its look into a bitmap, with the size converted from fingers and the width kept
 * at 1 or more.
 */
#include "screens/payments/settings/SettingText.h"

#include "Config.h"
#include "gui/lightbox/UI.h"

std::shared_ptr<ImageBitmapData> SettingText::render(int width) const
{
    return UI::renderText({
        .text = text,
        .width = double(std::max(1, width)),
        .multiline = wraps,
        .bold = isBold,
        .align = align,
        .fontSize = size * Config::FINGER_SIZE(),
        .wordWrap = wraps,
        .textColor = colour,
        .isTransparent = true,
    });
}
