#pragma once

#include "gui/list/renderers/IListRenderer.h"
#include "platform/Sprite.h"

#include <QRect>

// A row of square cells, each a tap zone named after its index: the base of grids.
class CellRowRenderer : public IListRenderer {
public:
    std::shared_ptr<Node> getView(ListItem& item, int height, int width, bool highlight = false) override;
    bool isTransparent() const override { return true; }
    void dispose() override { m_view->removeChildren(); }

protected:
    struct Shape {
        int cells = 0;
        int columns = 0;
    };

    void construct() override { m_view = make<Sprite>(); }
    virtual Shape shapeOf(const ListItem& item) const = 0;
    // As many as the columns lie centred in the row.
    virtual int cellSide(const Shape& shape, int width) const = 0;
    virtual int gap() const { return 0; }
    // Draws it and gives its tap zone. `touched`: it was hit last.
    virtual QRect addCell(const ListItem& item, int index, const QRect& cell, bool touched) = 0;

    void add(const std::shared_ptr<Node>& node, QPoint place);

private:
    std::shared_ptr<Sprite> m_view {};
};
