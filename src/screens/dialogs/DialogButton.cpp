/*
 * Sets the colours of a dialog's answer button by its rank, and the press behaviour that both
 * ranks share.
 */
#include "screens/dialogs/DialogButton.h"

#include "gui/tabs/MainColors.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr Rgb otherShadow = MainColors::BLUE_MEDIUM;
}

// Captions are put in capitals here, so callers pass them as they are.
DialogButton::DialogButton(const QString& caption, bool isMain)
    : RoundedButton({
        .label = caption.toUpper(),
        .topColor = isMain ? AppTheme::RED_MEDIUM : AppTheme::GREY_MEDIUM,
        .bottomColor = isMain ? AppTheme::RED_DARK : otherShadow,
    })
{
}

void DialogButton::construct()
{
    RoundedButton::construct();
    setStandartButtonParams(Press::Darkens);
    cancelOnVerticalMovement = true;
}
