#include "screens/payments/card/renderCardButton.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "sys/theme/AppTheme.h"

std::shared_ptr<ImageBitmapData> renderCardButton(const QString& text, int width)
{
    return UI::renderButton({
        .text = text,
        .width = double(std::max(1, width)),
        .height = double(Config::FINGER_SIZE()),
        .textColor = AppTheme::WHITE,
        .fillColor = AppTheme::GREEN_MEDIUM,
        .sideColor = AppTheme::GREEN_DARK,
        .borderRadius = double(AppTheme::BUTTON_CORNER_RADIUS()),
    });
}
