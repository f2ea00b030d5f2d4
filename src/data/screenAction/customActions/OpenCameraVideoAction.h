#pragma once

#include "data/screenAction/ScreenAction.h"
#include "sys/photoGaleryManager/PhotoGaleryManager.h"

// Takes a video; the open chat sends it. Its data is its caption.
class OpenCameraVideoAction : public ScreenAction {
public:
    OpenCameraVideoAction() { setIconClass(IconId::attachIconVideo); }
    void execute() override
    {
        PhotoGaleryManager::takeCamera({.includeVideo = true});
        dispose();
    }
};
