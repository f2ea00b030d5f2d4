#pragma once

#include "screens/dialogs/ScreenPayDialog.h"

class BitmapButton;

// Chooses one of the user's own bank cards, or to add another one: see PayPicker::ownCard().
class ScreenPayMyCardDialog : public ScreenPayDialog {
public:
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;
    int footerHeight() const override;

private:
    void onAddNewCard();

    std::shared_ptr<BitmapButton> m_addNewCard {};
};
