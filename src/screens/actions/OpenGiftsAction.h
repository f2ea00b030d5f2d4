#pragma once

#include "data/screenAction/ScreenAction.h"

// Opens the composer's gift panel, or before the first time what explains gifts. Its data is its caption.
class OpenGiftsAction : public ScreenAction {
public:
    OpenGiftsAction() { setIconClass(IconId::SendGiftIcon); }
    void execute() override;
};
