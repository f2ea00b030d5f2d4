#pragma once

#include <QString>

#include <memory>

class ImageBitmapData;

// The red raised button of a form, one finger high.
std::shared_ptr<ImageBitmapData> renderMainButton(const QString& text, int width);
