/*
 * Renders the button's face for a caption and a width, measures the caption, and renders again
 * with a smaller font if it is too wide.
 */
#include "screens/auth/LoginButton.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr double padding = 10;
constexpr double gutters = 4;
}

void LoginButton::setText(const QString& text, int width)
{
    ButtonLook look {
        .text = text,
        .width = double(width),
        .height = double(Config::FINGER_SIZE()),
        .textColor = AppTheme::WHITE,
        .fillColor = AppTheme::RED_MEDIUM,
        .sideColor = AppTheme::RED_DARK,
        .borderRadius = Config::FINGER_SIZE() * 0.3,
    };
    // The shared text field is measured right after this rendering, while it still holds this
    // caption.
    auto face = UI::renderButton(look);
    // "Resend code(59)" is wider than its button: a smaller text keeps the number in sight.
    const TextField& caption = *UI::getTextField();
    const double room = width - 2 * padding - gutters;
    if (caption.textWidth() > room) {
        // At width 200 the room is 176; a caption 220 wide at size 20 gets 20 * 176 / 220 = 16.
        // The cast rounds down, towards fitting.
        look.fontSize = int(caption.format().size * room / caption.textWidth());
        // The first face is replaced below, so it is freed here.
        UI::disposeBMD(face);
        face = UI::renderButtonWithIcon(look);
    }
    setStandartButtonParams();
    setBitmapData(face, true);
}
