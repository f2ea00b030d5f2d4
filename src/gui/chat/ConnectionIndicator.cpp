/*
 * Shows an icon and a short message, centred together on a dark translucent strip. construct()
 * creates the two pictures empty; draw() fills and places them, and may be called again for
 * another size.
 */
#include "gui/chat/ConnectionIndicator.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr double darkness = 0.6;
constexpr double iconPart = 0.6; // of the height
constexpr double fontSize = 0.28; // in fingers
}

void ConnectionIndicator::construct()
{
    m_icon = make<Picture>();
    m_text = make<Picture>();
    addChild(m_icon);
    addChild(m_text);
}

void ConnectionIndicator::draw(int width, int height)
{
    graphics().clear();
    graphics().fillRect(0, 0, width, height, 0, darkness);
    const int side = int(height * iconPart);
    m_icon->setBitmap(makeIcon(IconId::IconAttention, side, side));
    const int textX = int(m_icon->width()) + Config::MARGIN();
    UI::replaceBitmap(*m_text,
        UI::renderText({
            .text = Lang::noConnection,
            .width = double(std::max(1, width - textX)),
            .multiline = false,
            .align = Align::Left,
            .fontSize = Config::FINGER_SIZE() * fontSize,
            .textColor = AppTheme::WHITE,
            .isTransparent = true,
            .truncate = true,
        }));
    // For a width of 300, a textX of 40 and a text 160 wide, left is 50: the icon starts there and
    // the text at 90.
    const int left = int((width - textX - m_text->width()) / 2);
    m_icon->setPosition(left, int((height - m_icon->height()) / 2));
    m_text->setPosition(left + textX, int((height - m_text->height()) / 2));
}

void ConnectionIndicator::dispose()
{
    UI::safeRemoveChild(m_icon); // its bitmap is everybody's
    UI::destroy(m_text);
    graphics().clear();
    removeFromParent();
}
