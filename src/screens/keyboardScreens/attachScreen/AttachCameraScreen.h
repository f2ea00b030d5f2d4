#pragma once

#include "screens/keyboardScreens/attachScreen/ActionPanel.h"

// A photo or a video.
class AttachCameraScreen : public ActionPanel {
protected:
    Buttons createButtons() const override;
};
