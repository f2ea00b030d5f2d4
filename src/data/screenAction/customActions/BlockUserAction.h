#pragma once

#include "data/screenAction/ScreenAction.h"

// Blocks the partner, its data (a ChatUserVO), and leaves the open chat. Succeeds before the server has answered.
class BlockUserAction : public ScreenAction {
public:
    void execute() override;
};
