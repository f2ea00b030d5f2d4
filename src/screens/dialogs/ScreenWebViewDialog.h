#pragma once

#include "screens/dialogs/PopupDialogBase.h"

class BitmapButtonWithText;
class PaymentsNewsVO;
class WebPage;

// A notice of the payments server over the whole screen. Reports "accept", "cancel" or "close" as its value; the back
// key reports nothing.
class ScreenWebViewDialog : public PopupDialogBase {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void drawView() override;
    void onCloseButtonClick() override { answer("close"); }

private:
    void showPage();
    void addButton(const QString& label, const QString& reported);
    void answer(const QString& reported);

    std::shared_ptr<PaymentsNewsVO> m_news {};
    std::shared_ptr<WebPage> m_page {};
    std::vector<std::shared_ptr<BitmapButtonWithText>> m_buttons {};
};
