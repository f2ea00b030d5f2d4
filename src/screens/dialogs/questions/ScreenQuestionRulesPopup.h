#pragma once

#include "screens/dialogs/newDialogs/ConfirmDialogBase.h"

class LinkButton;
class TextField;

// All rules of the question service, with the ways to the user's own statistics and to an account.
class ScreenQuestionRulesPopup : public ConfirmDialogBase {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;
    int headHeight() const override;
    void onOkTap() override { onCloseTap(); }
    void onCancelTap() override;

private:
    void onAccountKnown(bool error, int state);
    void showStatistics();

    std::shared_ptr<LinkButton> m_statistics {};
    std::shared_ptr<LinkButton> m_account {}; // for who has none
    std::shared_ptr<TextField> m_rules {};
};
