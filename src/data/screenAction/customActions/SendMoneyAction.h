#pragma once

#include "data/screenAction/ScreenAction.h"

// Lets the user send money to the partner of the open chat. Its data is its caption.
class SendMoneyAction : public ScreenAction {
public:
    SendMoneyAction() { setIconClass(IconId::AttachPayIcon); }
    void execute() override;
};
