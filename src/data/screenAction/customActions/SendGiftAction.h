#pragma once

#include "data/screenAction/ScreenAction.h"

// Lets the user make a gift to the partner of the open chat. Its data is the GiftType as a NumberValue; who shows
// it sets the icon.
class SendGiftAction : public ScreenAction {
public:
    void execute() override;
};
