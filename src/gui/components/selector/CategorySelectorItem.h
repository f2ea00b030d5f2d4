#pragma once

#include "gui/components/selector/ISelectorItem.h"

// A chip with a category's name, and its count raised behind it.
class CategorySelectorItem {
public:
    static std::shared_ptr<ImageBitmapData> render(
        const std::shared_ptr<SelectorItemData>& item, bool selected = false);
};
