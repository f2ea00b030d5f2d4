#pragma once

#include "data/screenAction/ScreenAction.h"

// Opens the composer of a new question, unless too many of the user's wait for an answer.
class CreateRavloQuestionAction : public ScreenAction {
public:
    CreateRavloQuestionAction() { setIconClass(IconId::AddItemButton); }
    double getIconScale() const override { return 0.8; }
    void execute() override;
};
