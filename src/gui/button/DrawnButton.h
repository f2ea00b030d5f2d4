#pragma once

#include "gui/button/BitmapButton.h"

// A button that draws its face itself, anew for each change of what it shows. Made for scrolling content.
class DrawnButton : public BitmapButton {
protected:
    void construct() override;

    // The drawing becomes the face.
    void setFace(const char* name, const Node& drawing, int width, int height);
};
