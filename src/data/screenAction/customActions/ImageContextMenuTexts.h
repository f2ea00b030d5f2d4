#pragma once

#include "data/screenAction/customActions/ImageContextMenuType.h"

#include <QString>

// The wording of the image viewer's menu.
class ImageContextMenuTexts {
public:
    static QString getText(ImageContextMenuType type); // "" for what is no type
};
