#pragma once

#include "data/screenAction/customActions/PickMediaAction.h"

// Picks a picture or a video from the gallery.
class OpenGalleryAction : public PickMediaAction {
public:
    OpenGalleryAction() { setIconClass(IconId::AttachImageIcon); }
    void execute() override
    {
        PhotoGaleryManager::takeImage(pick(true));
        dispose();
    }
};
