#pragma once

#include "screens/dialogs/DismissibleDialog.h"

class DialogButton;
class TextField;

// What an answer is worth, in one sentence, and the way to all rules. Shown with an InfoDialogData.
class QuestionRulesDialog : public DismissibleDialog {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;

private:
    void onRead() { answer(0); }

    std::shared_ptr<Picture> m_picture {};
    std::shared_ptr<TextField> m_text {};
    std::shared_ptr<DialogButton> m_button {};
};
