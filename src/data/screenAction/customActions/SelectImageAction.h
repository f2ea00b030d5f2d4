#pragma once

#include "data/screenAction/ScreenAction.h"

class LinkRow;

// Lets the user choose a picture from the gallery or the camera. Succeeds with an ImageBitmapData, which whoever takes
// it frees; fails without a word when the user changes his mind.
class SelectImageAction : public ScreenAction {
public:
    void execute() override;
    void dispose() override;

private:
    void onSource(const std::shared_ptr<LinkRow>& source);
    void onDialogClosed();
    void giveUp() { fail(); }
    void stopWaiting();
};
