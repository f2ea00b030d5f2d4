#include "gui/button/renderMainButton.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "sys/theme/AppTheme.h"

std::shared_ptr<ImageBitmapData> renderMainButton(const QString& text, int width)
{
    return UI::renderButton({
        .text = text,
        .width = double(std::max(1, width)),
        .height = double(Config::FINGER_SIZE()),
        .textColor = AppTheme::WHITE,
        .fillColor = AppTheme::RED_MEDIUM,
        .sideColor = AppTheme::RED_DARK,
        .borderRadius = double(AppTheme::BUTTON_CORNER_RADIUS()),
    });
}
