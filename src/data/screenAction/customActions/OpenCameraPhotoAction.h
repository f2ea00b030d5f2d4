#pragma once

#include "data/screenAction/ScreenAction.h"
#include "sys/photoGaleryManager/PhotoGaleryManager.h"

// Takes a photo; the open chat sends it. Its data is its caption.
class OpenCameraPhotoAction : public ScreenAction {
public:
    OpenCameraPhotoAction() { setIconClass(IconId::AttachCamIcon); }
    void execute() override
    {
        PhotoGaleryManager::takeCamera({});
        dispose();
    }
};
