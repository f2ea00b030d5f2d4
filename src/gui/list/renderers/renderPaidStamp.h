#pragma once

#include <memory>

class ImageBitmapData;

// "PAID" in the user's language, as a rubber stamp prints it.
std::shared_ptr<ImageBitmapData> renderPaidStamp(double height, double maxWidth);
