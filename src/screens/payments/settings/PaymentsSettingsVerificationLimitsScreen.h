#pragma once

#include "screens/payments/PaymentsBaseScreen.h"

class DotPicker;
class ItemVerificationLimit;
class Swiper;

// The limits of the account, one gauge at a time; a swipe brings the next.
class PaymentsSettingsVerificationLimitsScreen : public PaymentsBaseScreen {
public:
    void drawViewLang() override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;
    QString title() const override;

private:
    void onSwipe(const QString& direction);
    void drawPages();
    double stripTarget() const;
    void slide();
    void startSwiper();

    std::vector<std::shared_ptr<ItemVerificationLimit>> m_pages {};
    std::shared_ptr<Sprite> m_strip {};
    std::shared_ptr<DotPicker> m_dots {};
    std::shared_ptr<Swiper> m_swiper {};
    int m_index = 0; // of the page on show
    QSize m_drawnSize {};
};
