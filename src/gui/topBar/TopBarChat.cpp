#include "gui/topBar/TopBarChat.h"

#include "Config.h"
#include "gui/button/IconButton.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr double iconPart = 0.38; // of the bar below the phone's status
constexpr double titlePart = 0.45;
}

void TopBarChat::construct()
{
    _view = make<Sprite>();
    m_title = make<Picture>(nullptr, true);
    _view->addChild(m_title);
}

void TopBarChat::setWidthAndHeight(int width, int height)
{
    m_width = width;
    m_height = height;
    _view->graphics().clear();
    _view->graphics().fillRect(0, 0, width, height, AppTheme::RED_MEDIUM);
    const int side = height - Config::APPLE_TOP_OFFSET();
    const int margin = int(side * (1 - iconPart) / 2);
    if (!m_backButton) {
        m_backButton = make<IconButton>(IconId::IconBack, int(side * iconPart));
        m_backButton->setOverflow(margin, margin, margin, margin);
        m_backButton->listenNativeClickEvents(true);
        m_backButton->tapCallback = bind<&TopBarChat::onBackTap>(this);
        _view->addChild(m_backButton);
    }
    m_backButton->setPosition(margin, Config::APPLE_TOP_OFFSET() + margin);
    redrawTitle();
}

void TopBarChat::update() { redrawTitle(); }

void TopBarChat::redrawTitle()
{
    if (isDisposed())
        return;
    const int side = m_height - Config::APPLE_TOP_OFFSET();
    UI::replaceBitmap(*m_title,
        UI::renderText({
            .text = m_owner->getTitleValue(),
            .width = double(m_width - side - Config::MARGIN()),
            .multiline = false,
            .align = Align::Left,
            .fontSize = side * titlePart,
            .textColor = AppTheme::WHITE,
            .isTransparent = true,
            .truncate = true,
        }));
    m_title->setPosition(side, Config::APPLE_TOP_OFFSET() + int((side - m_title->height()) / 2));
}

void TopBarChat::onLockButtonTap() {}

void TopBarChat::onBackTap() { m_owner->onBack(); }

void TopBarChat::activate() { m_backButton->activate(); }

void TopBarChat::deactivate()
{
    if (m_backButton)
        m_backButton->deactivate();
}

void TopBarChat::dispose()
{
    if (isDisposed())
        return;
    if (m_backButton)
        m_backButton->dispose();
    UI::destroy(m_title);
    MobileClip::dispose();
}
