#pragma once

#include <QString>
#include <memory>

class ImageBitmapData;

// The green button that adds or verifies a bank card; one finger high.
std::shared_ptr<ImageBitmapData> renderCardButton(const QString& text, int width);
