#pragma once

#include "screens/dialogs/ScreenAlertDialog.h"

class LinkButton;

// An alert about a question's chat, with three links besides its buttons: the rules, "stop this chat", which reports 3
// like the third button but leaves the alert open, and the tips, which report 4.
class ScreenAlertQuestionActionsDialog : public ScreenAlertDialog {
public:
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void recreateContent(double padding) override;
    void updateButtonsAreaHeight() override;
    void repositionButtons() override;

private:
    std::shared_ptr<LinkButton> addLink(const Callback<QString>& onTap);
    void onStop();
    void onTips();

    std::shared_ptr<LinkButton> m_rules {};
    std::shared_ptr<LinkButton> m_stop {};
    std::shared_ptr<LinkButton> m_tips {};
};
