#pragma once

#include "data/screenAction/ScreenAction.h"

class InvoiceDialogData;

// Lets the user ask the partner of the open chat for money. Its data is its caption.
class AddInvoiceAction : public ScreenAction {
public:
    AddInvoiceAction() { setIconClass(IconId::AttachInvoiceIcon); }
    void execute() override;

private:
    static void send(const InvoiceDialogData& composed);
};
