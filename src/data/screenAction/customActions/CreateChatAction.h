#pragma once

#include "data/screenAction/ScreenAction.h"

// Lets the user choose whom to write to.
class CreateChatAction : public ScreenAction {
public:
    CreateChatAction() { setIconClass(IconId::IconGroupChat); }
    void execute() override;
};
