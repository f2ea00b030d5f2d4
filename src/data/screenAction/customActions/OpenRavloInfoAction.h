#pragma once

#include "data/screenAction/ScreenAction.h"

// Shows the rules of the question service.
class OpenRavloInfoAction : public ScreenAction {
public:
    OpenRavloInfoAction() { setIconClass(IconId::IconInfoClip); }
    void execute() override;
};
