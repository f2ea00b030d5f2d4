#pragma once

#include "gui/topBar/TopBarScreen.h"

class Swiper;

// The title bar of a payments screen beside the tabs. A swipe to the right below it leads back to them.
class PaymentsTitleBar : public TopBarScreen {
public:
    void drawView(int width) override;
    void activate(double delay = 0.15) override;
    void deactivate() override;
    void dispose() override;
    void allowSwipe(bool allowed) { m_isSwipeAllowed = allowed; }

protected:
    void construct() override;

private:
    void onSwipe(const QString& direction);

    std::shared_ptr<Swiper> m_swiper {};
    bool m_isSwipeAllowed = true;
};
