#pragma once

#include "data/BackgroundModel.h"
#include "data/CellRow.h"
#include "gui/list/renderers/CellRowRenderer.h"

struct BackgroundCell {
    BackgroundModel model {};
    QString currentBackgroundId {}; // the chosen one has a tick
};
using BackgroundRow = CellRow<BackgroundCell>;

// A BackgroundRow of pictures to lie behind a chat.
class ListItemBackgrounds : public CellRowRenderer {
public:
    int getHeight(ListItem& item, int width) override;

protected:
    Shape shapeOf(const ListItem& item) const override;
    int cellSide(const Shape& shape, int width) const override;
    int gap() const override;
    QRect addCell(const ListItem& item, int index, const QRect& cell, bool touched) override;
};
