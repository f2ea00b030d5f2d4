#include "gui/chat/ConnectionIndicator.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr double darkness = 0.6;
constexpr double fontSize = 0.28; // in fingers
}

void ConnectionIndicator::draw(int width, int height)
{
    graphics().clear();
    graphics().fillRect(0, 0, width, height, 0, darkness);
    if (!m_text) {
        m_text = make<Picture>();
        addChild(m_text);
    }
    UI::replaceBitmap(*m_text,
        UI::renderText({
            .text = Lang::noConnection,
            .width = double(width),
            .fontSize = Config::FINGER_SIZE() * fontSize,
            .textColor = AppTheme::WHITE,
            .isTransparent = true,
        }));
    m_text->setPosition(int((width - m_text->width()) / 2), int((height - m_text->height()) / 2));
}

void ConnectionIndicator::dispose()
{
    UI::destroy(m_text);
    graphics().clear();
    removeFromParent();
}
