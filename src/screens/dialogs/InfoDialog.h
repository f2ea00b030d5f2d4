/*
 * Puts two bitmap buttons before the user, each with an icon and two texts, and turns a tap on
 * either into the dialog's numeric answer.
 */
#pragma once

#include "screens/dialogs/DismissibleDialog.h"

class BitmapButton;

// Asks where to: to the messenger or to the payments, and whether to ask again.
class InfoDialog : public DismissibleDialog {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;

private:
    std::shared_ptr<BitmapButton> addOption(const Callback<QString>& onTap);
    int rowWidth() const;
    void drawOption(BitmapButton& option, IconId icon, const QString& text, const QString& secondText) const;
    // The number is all that tells the choices apart: 0 is the messenger, 1 the payments.
    void onMessenger() { answer(0); }
    void onPayments() { answer(1); }

    std::shared_ptr<BitmapButton> m_messenger {};
    std::shared_ptr<BitmapButton> m_payments {};
    std::shared_ptr<Picture> m_lines[2] {};
};
