#pragma once

#include "screens/payments/PaymentsBaseScreen.h"

class WebPage;

class WebPageData : public ScreenData {
public:
    QString url {};
    QString title {};
};

// A page of the payments server's site: its questions and answers, or its terms.
class PaymentsSettingsWebViewScreen : public PaymentsBaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void dispose() override;

protected:
    void drawView() override;
    QString title() const override;

private:
    void onAddress();
    void closePage();

    std::shared_ptr<WebPage> m_page {}; // until it has ended itself
};
