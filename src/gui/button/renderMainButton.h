#pragma once

#include "sys/imageManager/ImageBitmapData.h"

// The red raised button of a form, one finger high.
std::shared_ptr<ImageBitmapData> renderMainButton(const QString& text, int width);
