#pragma once

#include "data/screenAction/ScreenAction.h"

// Opens the chat with the question service's support.
class OpenRavloSupportAction : public ScreenAction {
public:
    OpenRavloSupportAction() { setIconClass(IconId::IconHelpClip3); }
    void execute() override;
};
