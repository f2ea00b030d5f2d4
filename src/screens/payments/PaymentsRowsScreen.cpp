/*
 * Sets up what screens with rows below a title bar share: the bar, the list and a spinner over
 * both. A subclass may bring its own bar by makeBar() and must then let listTop() fit its height;
 * it gets taps through onRowTap(). Requests that it runs through m_wait switch the spinner by way
 * of onWait().
 */
#include "screens/payments/PaymentsRowsScreen.h"

#include "gui/components/Preloader.h"
#include "gui/list/ExpandedList.h"
#include "screens/payments/PaymentsScreen.h"
#include "screens/payments/PaymentsTitleBar.h"
#include "sys/payments/PayWait.h"

void PaymentsRowsScreen::createView()
{
    BaseScreen::createView();
    m_bar = makeBar();
    m_list = make<ExpandedList>("PaymentsRowsScreen");
    m_list->setMask();
    m_list->setBackgroundColor(PaymentsScreen::bgColor);
    m_list->setBackground(true);
    m_spinner = make<Preloader>();
    m_wait = make<PayWait>(bind<&PaymentsRowsScreen::onWait>(this));
    _view->addChild(m_bar);
    _view->addChild(m_list->view());
    _view->addChild(m_spinner);
}

std::shared_ptr<PaymentsTitleBar> PaymentsRowsScreen::makeBar() const { return make<PaymentsTitleBar>(); }

int PaymentsRowsScreen::listTop() const { return PaymentsTitleBar::trueHeight(); }

void PaymentsRowsScreen::onWait()
{
    // Once disposal has begun, a change of the wait no longer touches the spinner.
    if (_isDisposing)
        return;
    if (m_wait->isRunning())
        m_spinner->show(false);
    else
        m_spinner->hide();
}

void PaymentsRowsScreen::onItemTap(const std::shared_ptr<Object>& row, int index)
{
    // The cast gives null for a row of another type, and a tap on it is dropped.
    if (const auto record = std::dynamic_pointer_cast<PayRecord>(row))
        onRowTap(record, index);
}

void PaymentsRowsScreen::drawView()
{
    m_bar->drawView(_width);
    m_list->view()->setY(listTop());
    m_list->setWidthAndHeight(_width, _height - listTop());
    m_spinner->setPosition(_width / 2, _height / 2);
}

void PaymentsRowsScreen::activateScreen()
{
    if (_isDisposed)
        return;
    BaseScreen::activateScreen();
    m_bar->activate();
    m_list->S_ITEM_TAP.add(bind<&PaymentsRowsScreen::onItemTap>(this));
    m_list->activate();
}

void PaymentsRowsScreen::deactivateScreen()
{
    if (_isDisposed)
        return;
    BaseScreen::deactivateScreen();
    m_bar->deactivate();
    m_list->deactivate();
}

void PaymentsRowsScreen::dispose()
{
    if (_isDisposing)
        return;
    BaseScreen::dispose();
    m_wait->forget();
    m_bar->dispose();
    m_list->dispose();
    m_spinner->dispose();
}
