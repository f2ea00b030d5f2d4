/*
 * Holds the margins around a chip's text and the last step of both renderers, from a drawn node to
 * a bitmap.
 */
#include "gui/components/selector/ChipDrawing.h"

#include "Config.h"
#include "sys/imageManager/ImageBitmapData.h"

int ChipDrawing::marginH() { return Config::fingers(0.25); }

int ChipDrawing::marginV() { return Config::fingers(0.1); }

std::shared_ptr<ImageBitmapData> ChipDrawing::bitmap(const Node& chip, double width, double height)
{
    // Fractions of a pixel are cut off: 80.7 becomes 80.
    auto bitmap = make<ImageBitmapData>(QStringLiteral("TextSelectorItem"), int(width), int(height));
    bitmap->draw(chip, {.quality = Quality::High});
    return bitmap;
}
