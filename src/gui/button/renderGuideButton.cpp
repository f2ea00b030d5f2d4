/*
 * Draws both kinds of button through one call, so they share text size and side padding. The bare
 * one keeps the green fill at alpha 0 and differs in text colour.
 */
#include "gui/button/renderGuideButton.h"

#include "Config.h"
#include "sys/theme/AppTheme.h"
#include "utils/TextFieldSettings.h"
#include "utils/TextUtils.h"

namespace {
constexpr Rgb green = 0x81CA2E;
}

std::shared_ptr<ImageBitmapData> renderGuideButton(const QString& text, bool isGreen, double width)
{
    return TextUtils::createbutton(
        {.text = text, .color = isGreen ? AppTheme::WHITE : AppTheme::BLACK, .size = 0.36 * Config::FINGER_SIZE()},
        {.backgroundColor = green,
            .backgroundAlpha = isGreen ? 1.0 : 0.0,
            .sidePadding = 0.8 * Config::FINGER_SIZE(),
            .overridedWidth = width});
}
