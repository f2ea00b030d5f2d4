#pragma once

#include "platform/Object.h"

#include <vector>

// What a grid's row holds; the last row may have fewer cells than columns.
template <class Cell> class CellRow : public Object {
public:
    CellRow(std::vector<Cell> cells, int columns)
        : cells(std::move(cells))
        , columns(columns)
    {
    }

    std::vector<Cell> cells;
    const int columns;
};
