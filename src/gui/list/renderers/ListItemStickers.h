/*
 * Supplies the shape, cell side and drawing of a sticker row to CellRowRenderer; addCell() reads
 * the shared Sticker objects for their state.
 */
#pragma once

#include "data/CellRow.h"
#include "data/Sticker.h"
#include "gui/list/renderers/CellRowRenderer.h"

using StickerRow = CellRow<std::shared_ptr<Sticker>>;

// A StickerRow of the keyboard of stickers.
class ListItemStickers : public CellRowRenderer {
public:
    int getHeight(ListItem& item, int width) override;

protected:
    Shape shapeOf(const ListItem& item) const override;
    int cellSide(const Shape& shape, int width) const override;
    QRect addCell(const ListItem& item, int index, const QRect& cell, bool touched) override;
};
