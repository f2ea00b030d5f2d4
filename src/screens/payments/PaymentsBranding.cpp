/*
 * Paints the pattern of the current payments server over the given area and puts its logo in the
 * middle. The last size and server are remembered, so draw() may be called at every layout and
 * works only when one of them has changed.
 */
#include "screens/payments/PaymentsBranding.h"

#include "Config.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/theme/AppTheme.h"

void PaymentsBranding::draw(int width, int height)
{
    if (m_size == QSize(width, height) && m_server == PayAPIManager::getCurrentAPI())
        return;
    clear();
    // Must follow clear(), which resets the remembered size.
    m_server = PayAPIManager::getCurrentAPI();
    m_size = {width, height};
    const bool isSwiss = PayAPIManager::isCurrentlySwiss();
    graphics().fillRect(0, 0, width, height, AppTheme::WHITE);
    const auto ground = drawIcon(isSwiss ? IconId::SWFLinesPattern : IconId::PaymentsBackground, width, height, true);
    graphics().beginBitmapFill(ground);
    graphics().drawRect(0, 0, width, height);
    graphics().endFill();

    const auto logo = make<Picture>(
        makeIcon(isSwiss ? IconId::SwissLogo : IconId::EuropeLogo, int(0.6 * width), Config::FINGER_SIZE()));
    logo->setPosition(int((width - logo->width()) / 2), int((height - logo->height()) / 2));
    addChild(logo);
}

void PaymentsBranding::clear()
{
    // Without the reset, the next draw() of the same size would return early and leave the area
    // empty.
    m_size = {};
    removeChildren();
    graphics().clear();
}
