/*
 * Starts the camera with video included. Here too dispose() comes last, as pick() reads the
 * additional data.
 */
#pragma once

#include "data/screenAction/customActions/PickMediaAction.h"

// Takes a video.
class OpenCameraVideoAction : public PickMediaAction {
public:
    OpenCameraVideoAction() { setIconClass(IconId::attachIconVideo); }
    void execute() override
    {
        PhotoGaleryManager::takeCamera(pick(true));
        dispose();
    }
};
