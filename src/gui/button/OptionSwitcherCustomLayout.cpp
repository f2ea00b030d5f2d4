/*
 * Lays out a settings row with the icon centred on one given x, the label starting at another and
 * the switch flush right.
 */
#include "gui/button/OptionSwitcherCustomLayout.h"

#include "gui/button/BitmapToggleSwitch.h"
#include "platform/Picture.h"
#include "sys/theme/AppTheme.h"

void OptionSwitcherCustomLayout::updateViewPort()
{
    if (iconBitmap)
        placeAt(int(iconPosition - iconBitmap->width() / 2), *iconBitmap);
    placeLabel(textPosition, AppTheme::GREY_DARK);
    placeAt(viewWidth() - toggler->width(), *toggler);
}
