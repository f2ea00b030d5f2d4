#pragma once

#include "screens/dialogs/InputAlertDialog.h"

class BitmapButton;

// Asks for the payment password. Reports 1 and what was typed, 3 for who forgot it, or 0.
class ScreenPayPassDialog : public InputAlertDialog {
public:
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void recreateFooter(double y) override;

private:
    void onForgotten() { answer(3); }

    std::shared_ptr<BitmapButton> m_forgotten {};
};
