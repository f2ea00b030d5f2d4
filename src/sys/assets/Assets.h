#pragma once

#include "platform/Colour.h"
#include "sys/assets/IconId.h"

#include <memory>

class ImageBitmapData;

// The pictures compiled into the app, as shared bitmaps. Icons stay, backgrounds until a holder
// frees them. When the phone runs short of memory, what nobody holds goes.
class Assets {
public:
    // A tint above -1 turns the picture into a silhouette of that colour.
    static std::shared_ptr<ImageBitmapData> getAsset(IconId picture, int tint = -1);
    static void removeAsset(IconId picture);

    static std::shared_ptr<ImageBitmapData> getBackground(IconId picture);
    static void removeBackground(const std::shared_ptr<ImageBitmapData>& bitmap);
    static void clearBackgrounds();

    // Empty unless somebody fills it; the getter gives a copy.
    static std::shared_ptr<ImageBitmapData>& keyboardSnapshot();
    static std::shared_ptr<ImageBitmapData> getKeyboardSnapshot();
};
