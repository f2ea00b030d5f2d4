#pragma once

#include "data/screenAction/ScreenAction.h"

// Opens the panel of the question whose chat is on screen. Its data is its caption. See src/screens.
class CallChatInfoAction : public ScreenAction {
public:
    CallChatInfoAction() { setIconClass(IconId::IconInfoClip); }
    void execute() override;
};
