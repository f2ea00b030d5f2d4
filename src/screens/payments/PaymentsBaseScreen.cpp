/*
 * Gives the payments settings their common frame: a title bar, a scroll panel that fills the rest,
 * and a way back. A screen built on it supplies title() and fills m_panel; the frame passes
 * drawing, activation and disposal on to both parts.
 */
#include "screens/payments/PaymentsBaseScreen.h"

#include "MobileGui.h"
#include "gui/components/ScrollPanel.h"
#include "gui/topBar/TopBarScreen.h"
#include "screens/payments/leaveWhenChanged.h"
#include "sys/theme/AppTheme.h"
#include "type/Screens.h"

void PaymentsBaseScreen::createView()
{
    BaseScreen::createView();
    m_bar = make<TopBarScreen>();
    m_panel = make<ScrollPanel>();
    m_panel->setBackground(false);
    // The bar is added after the panel and so lies above what is scrolled.
    _view->addChild(m_panel->view());
    _view->addChild(m_bar);
}

int PaymentsBaseScreen::contentTop() { return TopBarScreen::trueHeight(); }

void PaymentsBaseScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    m_bar->setData(title());
}

void PaymentsBaseScreen::drawView()
{
    if (_isDisposing)
        return;
    Graphics& ground = _view->graphics();
    ground.clear();
    ground.fillRect(0, 0, _width, _height, AppTheme::WHITE);
    m_bar->drawView(_width);
    // The panel starts at the lower edge of the bar and gets the height that is left: with 800 in
    // all and a bar of 100, 700.
    m_panel->view()->setY(contentTop());
    m_panel->setWidthAndHeight(_width, _height - contentTop(), false);
    m_panel->update();
}

void PaymentsBaseScreen::drawViewLang()
{
    // The title is asked for anew, as it depends on the language.
    m_bar->updateTitle(title());
    BaseScreen::drawViewLang();
}

void PaymentsBaseScreen::activateScreen()
{
    if (_isDisposed)
        return;
    BaseScreen::activateScreen();
    m_bar->activate();
    m_panel->enable();
}

void PaymentsBaseScreen::deactivateScreen()
{
    if (_isDisposed)
        return;
    BaseScreen::deactivateScreen();
    m_bar->deactivate();
    m_panel->disable();
}

void PaymentsBaseScreen::dispose()
{
    if (_isDisposing)
        return;
    BaseScreen::dispose();
    m_bar->dispose();
    m_panel->dispose();
}

// leave() is handed over as a callback, so the way out is taken only when leaveWhenChanged() calls
// it.
void PaymentsBaseScreen::onBack() { leaveWhenChanged(bind<&PaymentsBaseScreen::leave>(this)); }

void PaymentsBaseScreen::leave()
{
    if (_data && _data->backScreen)
        BaseScreen::onBack();
    else
        MobileGui::changeMainScreen(Screens::PaymentsScreen, nullptr, 1);
}
