/*
 * Declares the invoice form of the price composer, which supplies the details, the amount rule,
 * the sending and the reopening its base asks for.
 */
#pragma once

#include "screens/dialogs/PriceDialog.h"

class PayMessageField;

// Composes a request for money, with a message. Shown with an InvoiceDialogData.
class ScreenAddInvoiceDialog : public PriceDialog {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    double recreateDetails(double y) override;
    bool isValid(const QString& amount) const override;
    void send() override;
    Reopen reopen() const override;

private:
    void onMessage();

    // The base's price record under its full type, needed for `message` and `onSend`.
    std::shared_ptr<InvoiceDialogData> m_invoice {};
    std::shared_ptr<PayMessageField> m_message {};
};
