#pragma once

#include "data/SelectorItemData.h"

class ImageBitmapData;

// Draws the chip of an item into a new bitmap, of the same size in both states. Null without an item.
using ISelectorItem
    = std::shared_ptr<ImageBitmapData> (*)(const std::shared_ptr<SelectorItemData>& item, bool selected);
