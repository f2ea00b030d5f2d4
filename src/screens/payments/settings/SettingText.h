#pragma once

#include "sys/theme/AppTheme.h"
#include "utils/TextLook.h"

class ImageBitmapData;

// A text of the payments settings: by default the small caption of a row.
struct SettingText {
    QString text {};
    double size = 0.21; // fingers
    Rgb colour = AppTheme::GREY_MEDIUM;
    bool isBold = false;
    bool wraps = false;
    Align align = Align::Left;

    std::shared_ptr<ImageBitmapData> render(int width) const;
};
