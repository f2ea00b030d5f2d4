/*
 * Draws a row of emoji in cells of a fixed size, which depends on the finger size and not on the
 * row's width or number of columns.
 */
#include "gui/list/renderers/ListItemSmiles.h"

#include "Config.h"
#include "gui/list/ListItem.h"
#include "platform/Picture.h"

int ListItemSmiles::getHeight(ListItem&, int) { return Config::fingers(0.8); }

CellRowRenderer::Shape ListItemSmiles::shapeOf(const ListItem& item) const
{
    const auto row = item.dataAs<SmileRow>();
    return row ? Shape {int(row->cells.size()), row->columns} : Shape();
}

int ListItemSmiles::cellSide(const Shape&, int) const { return Config::fingers(0.8); }

QRect ListItemSmiles::addCell(const ListItem& item, int index, const QRect& cell, bool)
{
    // A picture of 0.7 finger in a cell of 0.8 leaves 0.05 free on each side.
    const QRect box(cell.topLeft() + QPoint(Config::fingers(0.05), Config::fingers(0.05)),
        QSize(Config::fingers(0.7), Config::fingers(0.7)));
    const Smile& smile = *item.dataAs<SmileRow>()->cells[std::size_t(index)];
    // Pictures are looked up by the code in lower-case hexadecimal: 0x1F600 becomes "1f600".
    const auto picture
        = make<Picture>(RichTextSmilesCodes::getSmileByCode(QString::number(uint(smile.code), 16)), true);
    picture->setWidth(box.width());
    picture->setHeight(box.height());
    add(picture, box.topLeft());
    return box;
}
