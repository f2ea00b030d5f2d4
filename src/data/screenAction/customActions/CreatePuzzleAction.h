#pragma once

#include "data/screenAction/ScreenAction.h"

class PuzzleDialogData;

// Lets the user send a picture that others must pay for. Its data is its caption.
class CreatePuzzleAction : public ScreenAction {
public:
    CreatePuzzleAction() { setIconClass(IconId::attachIconPuzzle); }
    void execute() override;

private:
    static void send(const PuzzleDialogData& composed);
};
