/*
 * Lays out the buttons from createButtons three to a row, lets them appear one after the other and
 * lets them work while the screen is active and connected. They are made anew on each initScreen
 * and change of size, and updateAvailability has to follow, to dim the new ones when offline. The
 * connection signals call it as well.
 */
#include "screens/keyboardScreens/attachScreen/ActionPanel.h"

#include "Config.h"
#include "gui/button/AttachScreenButton.h"
#include "gui/components/ScrollPanel.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/theme/AppTheme.h"
#include "sys/ws/WS.h"

namespace {
constexpr int columns = 3;
constexpr int rows = 2;
constexpr double leastContent = 0.9; // fingers: of an icon with its line of text
constexpr double offlineAlpha = 0.5;
constexpr double appearSeconds = 0.3;
constexpr double secondsBetween = 0.1; // one button after the other
}

void ActionPanel::createView()
{
    BaseScreen::createView();
    m_panel = make<ScrollPanel>();
    m_panel->setBackgroundColor(AppTheme::WHITE);
    _view->addChild(m_panel->view());
    hear<NetworkManager::S_CONNECTION_CHANGED>(bind<&ActionPanel::updateAvailability>(this));
    hear<WS::S_CONNECTED>(bind<&ActionPanel::updateAvailability>(this));
}

void ActionPanel::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    _params.doDisposeAfterClose = false;
    rebuildButtons();
    updateAvailability();
}

void ActionPanel::drawView()
{
    m_panel->setWidthAndHeight(_width, _height);
    m_panel->hideScrollBar();
    // For the same size the buttons from the last rebuildButtons still fit and are kept.
    if (m_laidOutFor == QSize(_width, _height))
        return;
    rebuildButtons(); // an action that has run lost its label
    updateAvailability();
}

void ActionPanel::removeButtons()
{
    // The panel lets go of the buttons before they are disposed.
    m_panel->removeAllObjects();
    for (const auto& button : std::exchange(m_buttons, {}))
        button->dispose();
}

void ActionPanel::rebuildButtons()
{
    removeButtons();
    m_buttons = createButtons();
    layOutButtons();
    for (const auto& button : m_buttons) {
        m_panel->addObject(button);
        if (_isActivated && WS::connected())
            button->activate();
    }
    appear();
}

void ActionPanel::layOutButtons()
{
    m_laidOutFor = {_width, _height};
    const int margin = Config::DOUBLE_MARGIN();
    const int width = (_width - 2 * margin) / columns;
    const int height = (_height - 2 * margin) / rows;
    // Height beyond 0.9 of a finger becomes space around the content, up to twice the margin. With
    // a margin of 20 and 45 for the content, a height of 60 gives 15, and one of 100 gives 40
    // instead of 55.
    const int around = std::clamp(height - Config::fingers(leastContent), 0, 2 * margin);
    for (int i = 0; i < int(m_buttons.size()); ++i) {
        const auto& button = m_buttons[std::size_t(i)];
        button->setSizes(width, height, around);
        button->draw();
        // Button 4 lands in column 1 of row 1, counted from 0.
        button->setPosition(margin + i % columns * width, margin + i / columns * height);
    }
}

void ActionPanel::appear()
{
    double delay = 0;
    for (const auto& button : m_buttons) {
        button->show(appearSeconds, delay);
        // The sixth button starts after 0.5 seconds and is fully there at 0.8.
        delay += secondsBetween;
    }
}

void ActionPanel::showRecent()
{
    if (!_isActivated)
        return;
    // There is no recent page to go to here; the buttons are hidden so that their appearance can
    // play again.
    for (const auto& button : m_buttons)
        button->hide();
    appear();
}

void ActionPanel::updateAvailability()
{
    const bool isConnected = NetworkManager::isConnected();
    for (const auto& button : m_buttons) {
        if (!isConnected) {
            button->deactivate();
            button->setAlpha(offlineAlpha);
        } else if (_isActivated) {
            // On an inactive screen the buttons are left for activateScreen to turn on.
            button->activate();
        }
    }
}

void ActionPanel::activateScreen()
{
    BaseScreen::activateScreen();
    // Without the socket the buttons stay off here; WS::S_CONNECTED turns them on later through
    // updateAvailability.
    if (_isActivated && NetworkManager::isConnected() && WS::connected())
        for (const auto& button : m_buttons)
            button->activate();
}

void ActionPanel::deactivateScreen()
{
    BaseScreen::deactivateScreen();
    for (const auto& button : m_buttons)
        button->deactivate();
}

void ActionPanel::dispose()
{
    if (_isDisposed)
        return;
    BaseScreen::dispose();
    // Uses m_panel, so it has to run before the panel is disposed.
    removeButtons();
    m_panel->dispose();
}
