/*
 * Renders a form's button at a fixed height and corner radius. A width of 0 or less is raised to 1
 * before it is passed on.
 */
#include "gui/button/renderMainButton.h"

#include "Config.h"
#include "gui/lightbox/UI.h"

std::shared_ptr<ImageBitmapData> renderMainButton(const QString& text, int width, Rgb colour, Rgb side)
{
    return UI::renderButton({
        .text = text,
        .width = double(std::max(1, width)),
        .height = double(Config::FINGER_SIZE()),
        .textColor = AppTheme::WHITE,
        .fillColor = colour,
        .sideColor = side,
        .borderRadius = double(AppTheme::BUTTON_CORNER_RADIUS()),
    });
}
