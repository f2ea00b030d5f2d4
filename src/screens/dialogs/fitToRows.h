#pragma once

#include "gui/list/List.h"

// Makes the list as high as its rows, which are measured for the width, but no higher than `most`.
inline int fitToRows(List& list, int width, int most)
{
    list.setWidthAndHeight(width, std::max(0, most));
    const int height = std::min(std::max(0, most), list.innerHeight());
    list.setWidthAndHeight(width, height);
    return height;
}
