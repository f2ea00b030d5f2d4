#pragma once

#include "gui/components/selector/ISelectorItem.h"

// A chip with the item's label.
class TextSelectorItem {
public:
    static std::shared_ptr<ImageBitmapData> render(
        const std::shared_ptr<SelectorItemData>& item, bool selected = false);
};
