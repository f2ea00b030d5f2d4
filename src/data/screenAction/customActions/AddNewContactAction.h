#pragma once

#include "data/screenAction/ScreenAction.h"

// Searches for people. Its data is its caption.
class AddNewContactAction : public ScreenAction {
public:
    AddNewContactAction() { setIconClass(IconId::EmptyAvatar); }
    void execute() override;
};
