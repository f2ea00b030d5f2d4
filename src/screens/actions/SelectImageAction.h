#pragma once

#include "data/screenAction/ScreenAction.h"

class ImageBitmapData;
class LinkRow;

// Lets the user choose a picture from the gallery or the camera. Succeeds with an ImageBitmapData, which is freed right
// after the report; fails without a word when the user changes his mind.
class SelectImageAction : public ScreenAction {
public:
    // The rows of a dialog that asks where a picture comes from, by their index and id.
    enum Source { Gallery, Camera };
    static std::vector<std::shared_ptr<LinkRow>> sources();

    void execute() override;
    void dispose() override;

    QString title {}; // of the choice; null = "Select image"

private:
    void onSource(const std::shared_ptr<LinkRow>& source);
    void onPicked(bool success, const std::shared_ptr<ImageBitmapData>& picture, const QString& message);
    void onDialogClosed();
    void giveUp() { fail(); }
    void stopWaiting();
};
