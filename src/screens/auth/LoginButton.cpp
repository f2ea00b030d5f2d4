#include "screens/auth/LoginButton.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"

void LoginButton::setText(const QString& text, int width)
{
    setStandartButtonParams();
    setBitmapData(UI::renderButton({
                      .text = text,
                      .width = double(width),
                      .height = double(Config::FINGER_SIZE()),
                      .textColor = AppTheme::WHITE,
                      .fillColor = AppTheme::RED_MEDIUM,
                      .sideColor = AppTheme::RED_DARK,
                      .borderRadius = Config::FINGER_SIZE() * 0.3,
                  }),
        true);
}
