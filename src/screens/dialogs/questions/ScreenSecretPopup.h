#pragma once

#include "screens/dialogs/newDialogs/ConfirmDialogBase.h"

class OptionSwitcher;
class TextField;

// Whether a question is asked in secret. Until the user has agreed once, it says what others may see of him all the
// same. Shown with a SecretDialogData.
class ScreenSecretPopup : public ConfirmDialogBase {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;
    void onOkTap() override;

private:
    void onAgreementKnown(bool hasAgreed);
    void applySwitch();

    std::shared_ptr<OptionSwitcher> m_switch {};
    std::shared_ptr<TextField> m_disclaimer {};
    bool m_isReady = false; // it is known whether he has agreed
};
