#pragma once

#include "platform/Colour.h"

#include <QString>
#include <memory>

class ImageBitmapData;

// The label of a settings row: one line, as wide as its text. What does not fit into the room ends in dots.
class RowLabel {
public:
    static std::shared_ptr<ImageBitmapData> render(const QString& text, double room, int fontSize, Rgb colour);
};
