#pragma once

#include "screens/base/BaseScreen.h"
#include "sys/payments/PayRespond.h"

#include <array>

class Preloader;
class QBox;
class RectangleButton;
class ScrollPanel;
class TextField;
class TopBarScreen;

// What the customer plans to do with an account that has met the limit of those that are not verified yet. Lifts the
// limit. Takes a QENLimitsScreenData when a payment from a chat has met it.
class PaymentsQENLimitsScreen : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;
    void onBack() override;

protected:
    void createView() override;
    void drawView() override;

private:
    void layOut();
    void updateInput();
    void onSubmit();
    void complain(const QString& text);
    void send();
    QString summary() const;
    void onRespond(const PayRespond* respond);
    void leaveAfter(const QString& title, const QString& text);
    void setSending(bool sending);
    void placeSpinner();

    std::shared_ptr<TopBarScreen> m_bar {};
    std::shared_ptr<ScrollPanel> m_panel {};
    std::shared_ptr<Sprite> m_titleBox {};
    std::shared_ptr<TextField> m_description {};
    std::array<std::shared_ptr<QBox>, 3> m_boxes {};
    std::shared_ptr<RectangleButton> m_submit {};
    std::shared_ptr<Preloader> m_spinner {}; // while the answers are on their way
    bool m_isSucceeded = false;
};
