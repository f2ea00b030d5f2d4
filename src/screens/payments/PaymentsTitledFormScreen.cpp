#include "screens/payments/PaymentsTitledFormScreen.h"

#include "MobileGui.h"
#include "screens/payments/PaymentsTitleBar.h"
#include "sys/payments/PayManager.h"

void PaymentsTitledFormScreen::createView()
{
    PaymentsFormScreen::createView();
    m_bar = make<PaymentsTitleBar>();
    _view->addChild(m_bar);
}

void PaymentsTitledFormScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PaymentsFormScreen::initScreen(data);
    m_bar->setData(title());
}

int PaymentsTitledFormScreen::formTop() const { return PaymentsTitleBar::trueHeight(); }

void PaymentsTitledFormScreen::allowSwipe(bool allowed) { m_bar->allowSwipe(allowed); }

void PaymentsTitledFormScreen::drawView()
{
    if (_isDisposing)
        return;
    m_bar->drawView(_width);
    PaymentsFormScreen::drawView();
}

void PaymentsTitledFormScreen::drawViewLang()
{
    m_bar->updateTitle(title());
    PaymentsFormScreen::drawViewLang();
}

void PaymentsTitledFormScreen::leaveForPayments()
{
    PayManager::callGetAccountInfo();
    MobileGui::changeMainScreen(Screens::PaymentsScreen, nullptr, 1);
}

void PaymentsTitledFormScreen::activateScreen()
{
    if (_isDisposed)
        return;
    PaymentsFormScreen::activateScreen();
    m_bar->activate();
}

void PaymentsTitledFormScreen::deactivateScreen()
{
    if (_isDisposed)
        return;
    PaymentsFormScreen::deactivateScreen();
    m_bar->deactivate();
}

void PaymentsTitledFormScreen::dispose()
{
    if (_isDisposing)
        return;
    PaymentsFormScreen::dispose();
    m_bar->dispose();
}
