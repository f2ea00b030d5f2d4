#pragma once

#include "screens/payments/PaymentsFormScreen.h"

class PaymentsTitleBar;

// The base of forms that are no tab but a screen of their own, with a title bar.
class PaymentsTitledFormScreen : public PaymentsFormScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void drawViewLang() override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;
    int formTop() const override;
    virtual QString title() const = 0;
    void allowSwipe(bool allowed); // back to the payments
    static void leaveForPayments();

private:
    std::shared_ptr<PaymentsTitleBar> m_bar {};
};
