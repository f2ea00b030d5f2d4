/*
 * Supplies the shape, cell side and drawing of an emoji row to CellRowRenderer; the row holds
 * shared pointers, so the Smile objects may be shared with other owners.
 */
#pragma once

#include "data/CellRow.h"
#include "gui/list/renderers/CellRowRenderer.h"
#include "gui/megaText/RichTextSmilesCodes.h"

using SmileRow = CellRow<std::shared_ptr<Smile>>;

// A SmileRow of the keyboard of emoji.
class ListItemSmiles : public CellRowRenderer {
public:
    int getHeight(ListItem& item, int width) override;

protected:
    Shape shapeOf(const ListItem& item) const override;
    int cellSide(const Shape& shape, int width) const override;
    QRect addCell(const ListItem& item, int index, const QRect& cell, bool touched) override;
};
