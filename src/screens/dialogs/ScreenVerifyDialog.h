#pragma once

#include "screens/dialogs/InputAlertDialog.h"

class FilterTabs;
class TextField;

// Proves that a bank card is the user's own: a small charge was made to it, and he knows its amount or its code.
// Reports "amount" or "code" after what was typed.
class ScreenVerifyDialog : public InputAlertDialog {
public:
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void recreateHeader(int width) override;
    void recreateContent(double padding) override;
    void recreateFooter(double y) override { addStrip(y); }
    void fireCallbackFunctionWithValue(int value) override;

private:
    void onTab();
    void showCurrency();

    QString m_kind;
    int m_fullWidth = 0; // of the line
    std::shared_ptr<FilterTabs> m_tabs {};
    std::shared_ptr<TextField> m_currency {};
};
