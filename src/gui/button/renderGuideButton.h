#pragma once

#include "sys/imageManager/ImageBitmapData.h"

// The buttons below the pages of an introduction: the one that leads on is green, the other a bare text.
std::shared_ptr<ImageBitmapData> renderGuideButton(const QString& text, bool isGreen, double width = -1);
