#include "screens/dialogs/DialogButton.h"

#include "sys/theme/AppTheme.h"

namespace {
constexpr Rgb otherShadow = 0x707F90;
}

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
