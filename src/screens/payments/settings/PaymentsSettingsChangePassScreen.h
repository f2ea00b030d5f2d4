#pragma once

#include "screens/payments/PaymentsBaseScreen.h"
#include "sys/payments/PayRespond.h"

#include <array>

class BitmapButton;
class FieldInputComponent;
class PayWait;

// Changes the payment password. Four marks say whether the new one will do.
class PaymentsSettingsChangePassScreen : public PaymentsBaseScreen {
public:
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;
    QString title() const override;

private:
    class Rule;

    void onNextMasked(bool masked);
    void onConfirmMasked(bool masked);
    void checkRules();
    void layOut();
    void updateInput();
    void change();
    void onRespond(const PayRespond& respond);

    std::shared_ptr<FieldInputComponent> m_current {};
    std::shared_ptr<FieldInputComponent> m_next {};
    std::shared_ptr<FieldInputComponent> m_confirm {};
    std::array<std::shared_ptr<Rule>, 4> m_rules {};
    bool m_showsMatch = false; // the last rule is on the page
    std::shared_ptr<BitmapButton> m_button {};
    std::shared_ptr<PayWait> m_wait {};
};
