#pragma once

#include "data/screenAction/ScreenAction.h"
#include "sys/photoGaleryManager/PhotoGaleryManager.h"

// Picks a picture or a video from the gallery; the open chat sends it. Its data is its caption.
class OpenGalleryAction : public ScreenAction {
public:
    OpenGalleryAction() { setIconClass(IconId::AttachImageIcon); }
    void execute() override
    {
        PhotoGaleryManager::takeImage({.includeVideo = true});
        dispose();
    }
};
