#pragma once

#include "platform/Pixels.h"

#include <functional>

// A picture compiled into the app: SVG, PNG or JPEG.
class PictureFile {
public:
    // At its own size; null when there is no such picture.
    static std::shared_ptr<Pixels> load(const QString& path);
    // With its own proportions: as large as fits the box, or covering it: then the sides and the bottom
    // beyond it are cut off.
    static std::shared_ptr<Pixels> draw(const QString& path, QSize box, bool covers = false);
    // Draws it beside the app's thread, while the caller does other things; what is returned gives the picture.
    static std::function<std::shared_ptr<Pixels>()> begin(const QString& path, QSize box, bool covers = false);
};
