/*
 * Shows an action's icon, centred in a cell, and runs the action when tapped.
 */
#include "gui/button/ActionButton.h"

#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"

void ActionButton::construct()
{
    BitmapButton::construct();
    setStandartButtonParams(Press::Grows);
    usePreventOnDown = false;
    tapCallback = bind<&ActionButton::execute>(this);
}

void ActionButton::build(double itemWidth, double itemHeight, double iconScale)
{
    const auto icon = m_action ? m_action->getIconClass() : std::nullopt;
    if (!icon || isDisposed())
        return;
    const double part = 0.6 * iconScale;
    const auto face = makeIcon(*icon, int(itemWidth * part), int(itemHeight * part), AppTheme::WHITE);
    setBitmapData(face, true);
    // Half the spare width goes to each side of the touch zone: a cell of 100 with a face of 60
    // gives 20. A face wider than the cell gives 0.
    const int beside = std::max(0, int((itemWidth - face->width()) / 2));
    const int above = std::max(0, int((itemHeight - face->height()) / 2));
    setOverflow(above, beside, beside, above);
}

void ActionButton::execute()
{
    // The local copy keeps the action alive should running it dispose this button.
    if (const auto action = m_action)
        action->execute();
}

void ActionButton::dispose()
{
    m_action = nullptr;
    BitmapButton::dispose();
}
