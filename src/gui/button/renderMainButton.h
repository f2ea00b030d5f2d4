#pragma once

#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"

// The raised button of a form, one finger high; red, unless it is for something else.
std::shared_ptr<ImageBitmapData> renderMainButton(
    const QString& text, int width, Rgb colour = AppTheme::RED_MEDIUM, Rgb side = AppTheme::RED_DARK);
