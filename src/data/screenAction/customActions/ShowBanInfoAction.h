#pragma once

#include "data/screenAction/ScreenAction.h"

// Tells the user why he is banned in a channel. Its data is the UserBanData.
class ShowBanInfoAction : public ScreenAction {
public:
    void execute() override;
};
