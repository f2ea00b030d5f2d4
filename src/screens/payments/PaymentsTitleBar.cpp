#include "screens/payments/PaymentsTitleBar.h"

#include "MobileGui.h"
#include "platform/Stage.h"
#include "sys/swiper/Swiper.h"
#include "type/Screens.h"

void PaymentsTitleBar::construct()
{
    TopBarScreen::construct();
    m_swiper = make<Swiper>("paymentScreen");
    m_swiper->S_ON_SWIPE.add(bind<&PaymentsTitleBar::onSwipe>(this));
}

void PaymentsTitleBar::onSwipe(const QString& direction)
{
    if (m_isSwipeAllowed && direction == Swiper::DIRECTION_RIGHT)
        MobileGui::changeMainScreen(Screens::PaymentsScreen, nullptr, 1);
}

void PaymentsTitleBar::drawView(int width)
{
    TopBarScreen::drawView(width);
    m_swiper->setBounds(width, Stage::current()->height() - trueHeight(), this, 0, trueHeight());
}

void PaymentsTitleBar::activate(double delay)
{
    TopBarScreen::activate(delay);
    m_swiper->activate();
}

void PaymentsTitleBar::deactivate()
{
    TopBarScreen::deactivate();
    m_swiper->deactivate();
}

void PaymentsTitleBar::dispose()
{
    m_swiper->dispose();
    TopBarScreen::dispose();
}
