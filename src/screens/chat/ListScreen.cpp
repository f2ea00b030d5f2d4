/*
 * Builds and lays out the common parts of a list screen, and decides when they answer to taps. A
 * subclass supplies the rows by fill(), which the updater calls, and the reaction to a tap.
 * Activation and the lock of a running request are kept apart, and updateActivity() joins them for
 * the list and the OK button.
 */
#include "screens/chat/ListScreen.h"

#include "gui/button/RectangleButton.h"
#include "gui/components/Preloader.h"
#include "gui/components/setActive.h"
#include "gui/list/ListUpdater.h"
#include "gui/list/ListWait.h"
#include "gui/topBar/TopBarScreen.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "screens/chat/ChatEndWatch.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr double unnoticedWait = 0.4; // seconds
}

void ListScreen::createView()
{
    BaseScreen::createView();
    m_list = make<List>("ListScreen");
    m_list->setBackground(true);
    m_list->setMask();
    m_list->S_ITEM_TAP.add(bind<&ListScreen::onItemTap>(this));
    m_updater = make<ListUpdater>(m_list, bind<&ListScreen::fill>(this));
    m_wait = make<ListWait>();
    m_spinner = make<Preloader>();
    m_topBar = make<TopBarScreen>();
    _view->addChild(m_list->view());
    _view->addChild(m_wait);
    _view->addChild(m_spinner);
    // Added after the list, so the bar lies over it.
    _view->addChild(m_topBar);
}

void ListScreen::addOkButton(const Callback<QString>& onTap)
{
    m_ok = make<RectangleButton>(Lang::textOk, AppTheme::RED_MEDIUM);
    m_ok->setStandartButtonParams();
    m_ok->setDownScale(1);
    m_ok->tapCallback = onTap;
    _view->addChild(m_ok);
}

int ListScreen::listTop() const { return TopBarScreen::trueHeight(); }

void ListScreen::drawView()
{
    m_topBar->drawView(_width);
    const int top = listTop();
    // The list takes what bar and button leave. With a height of 800, a bar of 100 and a button of
    // 90, it spans 100 to 710 and the spinner stands at 405.
    int bottom = _height;
    if (m_ok) {
        m_ok->setWidth(_width);
        bottom -= m_ok->getHeight();
        m_ok->setY(bottom);
    }
    m_list->view()->setY(top);
    m_list->setWidthAndHeight(_width, bottom - top);
    // The wait is fitted to the list, so the list needs its size first.
    m_wait->fill(*m_list);
    m_spinner->setPosition(_width / 2, (top + bottom) / 2);
}

void ListScreen::setIsWaiting(bool waiting)
{
    waiting ? m_wait->show() : m_wait->hide();
    m_wait->fill(*m_list);
}

void ListScreen::dependOn(const std::shared_ptr<ChatVO>& chat) { m_endWatch = make<ChatEndWatch>(chat); }

// --- Input ---

void ListScreen::setIsLocked(bool locked)
{
    // The answer to a request may come while the screen is going. The flag is still kept, but the
    // parts are left alone.
    m_isLocked = locked;
    if (_isDisposing)
        return;
    updateActivity();
    // Cancelled in both cases: an answer within 0.4 seconds shows no spinner, and a second lock
    // starts the time anew instead of adding another call.
    Delayed::cancel(bind<&ListScreen::showSpinner>(this));
    if (locked)
        Delayed::seconds(unnoticedWait, bind<&ListScreen::showSpinner>(this));
    else
        m_spinner->setShown(false);
}

void ListScreen::showSpinner()
{
    if (!_isDisposing)
        m_spinner->show();
}

// A screen that is activated again during a request stays locked, as both conditions must hold.
void ListScreen::updateActivity() { setActive(_isActivated && !m_isLocked, m_list, m_ok); }

void ListScreen::activateScreen()
{
    if (_isDisposed || _isActivated)
        return;
    BaseScreen::activateScreen();
    m_topBar->activate();
    // Reads _isActivated, so it follows the call to the base class.
    updateActivity();
    m_updater->activate();
}

void ListScreen::deactivateScreen()
{
    if (_isDisposed || !_isActivated)
        return;
    BaseScreen::deactivateScreen();
    m_updater->deactivate();
    m_topBar->deactivate();
    updateActivity();
}

void ListScreen::clearView()
{
    m_topBar->dispose();
    m_list->dispose();
    m_spinner->dispose();
    if (m_ok)
        m_ok->dispose();
    BaseScreen::clearView();
}

void ListScreen::dispose()
{
    m_endWatch = nullptr;
    BaseScreen::dispose();
}
