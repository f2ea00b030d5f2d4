/*
 * Shows the panels through a ScreenManager of its own, made when the first one opens. m_panel
 * names the open panel and also marks the keyboard as open: setSize() and activate() reach the
 * manager only while it is set. close() detaches the view but keeps the manager, so kept() can
 * still find earlier panels.
 */
#include "screens/chatInput/MediaKeyboard.h"

#include "Config.h"
#include "platform/Stage.h"
#include "screens/base/ScreenManager.h"
#include "sys/softKeyboard/Keyboard.h"
#include "type/Screens.h"

int MediaKeyboard::usualHeight()
{
    // In a low window the composer and something of the chat stay in sight.
    const int highest = int(Stage::current()->height() / 2);
    // With a finger size of 80 and a window of 500 this gives 250 and not 320. A known keyboard
    // height is taken as it is.
    return Keyboard::phoneHeight() > 0 ? Keyboard::phoneHeight() : std::min(4 * Config::FINGER_SIZE(), highest);
}

void MediaKeyboard::makeManager()
{
    m_manager = make<ScreenManager>(QStringLiteral("MediaKeyboard"));
    m_manager->ingnoreBackSignal();
    m_manager->S_COMPLETE_SHOW.add(bind<&MediaKeyboard::onShown>(this));
}

void MediaKeyboard::open(const ScreenClass& panel, const std::shared_ptr<ScreenData>& data)
{
    if (m_panel == &panel)
        return;
    // Must be read before m_panel is set, as it decides on attaching the view and on sliding.
    const bool wasClosed = !m_panel;
    m_panel = &panel;
    if (!m_manager)
        makeManager();
    if (wasClosed) {
        addChildAt(m_manager->view(), 0);
        m_manager->setSize(m_width, m_height);
        m_manager->activate();
    }
    if (const auto screen = kept(panel))
        screen->showRecent();
    // After a close() the manager may still hold this very panel; attaching its view again was
    // enough.
    if (m_manager->currentScreenClass() == &panel)
        return;
    m_isSliding = true;
    // The first panel after closing appears at once, having none to slide over.
    m_manager->show(&panel, data, ScreenManager::DIRECTION_RIGHT_LEFT, wasClosed ? 0 : ScreenManager::usualTime);
}

std::shared_ptr<BaseScreen> MediaKeyboard::kept(const ScreenClass& panel) const
{
    return m_manager ? m_manager->getScreenByClass(panel) : nullptr;
}

void MediaKeyboard::onShown(const ScreenClass* panel)
{
    m_isSliding = false;
    if (const auto screen = m_manager->currentScreen(); screen && panel != &Screens::AttachScreen)
        screen->showRecent();
}

void MediaKeyboard::close()
{
    if (!std::exchange(m_panel, nullptr))
        return;
    m_manager->deactivate();
    m_manager->view()->removeFromParent();
}

void MediaKeyboard::setSize(int width, int height)
{
    if (width == m_width && height == m_height)
        return;
    m_width = width;
    m_height = height;
    // A size set while closed is only remembered; open() hands it on.
    if (m_panel)
        m_manager->setSize(width, height);
}

void MediaKeyboard::activate()
{
    if (m_panel)
        m_manager->activate();
}

void MediaKeyboard::deactivate()
{
    if (m_manager)
        m_manager->deactivate();
}

void MediaKeyboard::dispose()
{
    m_panel = nullptr;
    // Emptying the member first makes a second dispose() skip the manager.
    if (const auto manager = std::exchange(m_manager, nullptr)) {
        manager->S_COMPLETE_SHOW.remove(bind<&MediaKeyboard::onShown>(this));
        manager->dispose();
    }
    removeFromParent();
}
