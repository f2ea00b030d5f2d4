#pragma once

#include "platform/Callback.h"

#include <memory>

class ImageBitmapData;

// Shows the picture that was picked on the whole screen, and asks whether to take it. See src/gui/lightbox.
class PicturePreview {
public:
    // The picture stays the caller's. The back key is a no, too, which comes once the viewer has faded out.
    static void ask(const std::shared_ptr<ImageBitmapData>& picture, const Answer<bool>& answer);
};
