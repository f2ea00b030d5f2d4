#pragma once

#include "platform/Pixels.h"

// A picture compiled into the app: SVG, PNG or JPEG.
class PictureFile {
public:
    // At its own size; null when there is no such picture.
    static std::shared_ptr<Pixels> load(const QString& path);
    // As large as fits the box, with its own proportions.
    static std::shared_ptr<Pixels> draw(const QString& path, QSize box);
};
