#pragma once

#include "data/screenAction/ScreenAction.h"

// Opens the composer's camera panel. Its data is its caption.
class OpenCameraAction : public ScreenAction {
public:
    OpenCameraAction() { setIconClass(IconId::AttachCamIcon); }
    void execute() override;
};
