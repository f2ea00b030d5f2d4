/*
 * Starts the camera with video off. The request is built before dispose(), which clears the chat
 * uid it reads.
 */
#pragma once

#include "data/screenAction/customActions/PickMediaAction.h"

// Takes a photo.
class OpenCameraPhotoAction : public PickMediaAction {
public:
    OpenCameraPhotoAction() { setIconClass(IconId::AttachCamIcon); }
    void execute() override
    {
        PhotoGaleryManager::takeCamera(pick(false));
        dispose();
    }
};
