#pragma once

#include "platform/TextField.h"
#include "sys/theme/AppTheme.h"

class ImageBitmapData;

// What the chips of all kinds share.
class ChipDrawing {
public:
    static constexpr Rgb yellow = 0xFFC600;
    static int marginH();
    static int marginV();

    static std::shared_ptr<ImageBitmapData> bitmap(const Node& chip, double width, double height);
};
