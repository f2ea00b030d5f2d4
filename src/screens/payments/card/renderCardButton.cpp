/*
 * Gives the general main button the two greens used for bank cards.
 */
#include "screens/payments/card/renderCardButton.h"

#include "gui/button/renderMainButton.h"

std::shared_ptr<ImageBitmapData> renderCardButton(const QString& text, int width)
{
    return renderMainButton(text, width, AppTheme::GREEN_MEDIUM, AppTheme::GREEN_DARK);
}
