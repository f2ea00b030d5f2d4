#pragma once

#include "platform/Colour.h"
#include "sys/assets/IconId.h"

#include <QSize>
#include <functional>
#include <memory>
#include <optional>

class ImageBitmapData;

// A picture drawn sharply at this very size: as large as fits the box, with its own proportions. A silhouette takes
// the colour given, else that of the picture table. The bitmap is shared and stays: draw it, never into it.
std::shared_ptr<ImageBitmapData> makeIcon(IconId id, int width, int height, std::optional<Rgb> colour = {});

// For what fills a good part of the screen: the bitmap is the caller's own and goes with him. It fits the box or, when
// it covers, is the box's size: the sides and the bottom beyond it are cut off.
std::shared_ptr<ImageBitmapData> drawIcon(IconId id, int width, int height, bool covers = false);
// The same, drawn while the caller does other things; what is returned gives the bitmap, once.
std::function<std::shared_ptr<ImageBitmapData>()> beginIcon(IconId id, QSize box, bool covers = false);
