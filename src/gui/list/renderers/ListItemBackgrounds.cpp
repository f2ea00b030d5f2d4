/*
 * Shows a row of square pictures with rounded outlines to choose a chat background from, and ticks
 * the current one. The side of a cell follows from the row's width and its number of columns, and
 * the row's height follows from that side.
 */
#include "gui/list/renderers/ListItemBackgrounds.h"

#include "Config.h"
#include "gui/list/ListItem.h"
#include "platform/Picture.h"
#include "shapes/SuperEllipse.h"
#include "sys/assets/Assets.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "utils/GeometryUtils.h"

int ListItemBackgrounds::gap() const { return Config::MARGIN(); }

int ListItemBackgrounds::getHeight(ListItem& item, int width) { return cellSide(shapeOf(item), width) + gap(); }

CellRowRenderer::Shape ListItemBackgrounds::shapeOf(const ListItem& item) const
{
    const auto row = item.dataAs<BackgroundRow>();
    // An item of another kind gives an empty shape, whose cells need no drawing.
    return row ? Shape {int(row->cells.size()), row->columns} : Shape();
}

int ListItemBackgrounds::cellSide(const Shape& shape, int width) const
{
    // There is a gap before each column and one after the last. For a width of 320, 3 columns and
    // a gap of 10 the side is (320 - 40) / 3 = 93. Without columns it is 0, which avoids a
    // division by zero.
    return shape.columns > 0 ? (width - (shape.columns + 1) * gap()) / shape.columns : 0;
}

QRect ListItemBackgrounds::addCell(const ListItem& item, int index, const QRect& cell, bool)
{
    const BackgroundCell& choice = item.dataAs<BackgroundRow>()->cells[std::size_t(index)];
    // Moved down by the gap that getHeight() adds to the side.
    const QRect box = cell.translated(0, gap());
    const auto thumbnail = make<Sprite>();
    const auto picture = Assets::getAsset(choice.model.small);
    const Matrix covering = GeometryUtils::covering(picture->rect().size(), box.size());
    SuperEllipse::draw(
        thumbnail->graphics(), QRectF({}, box.size()), 0.3 * box.width(), {.bitmap = picture, .matrix = covering});
    add(thumbnail, box.topLeft());
    if (choice.model.id == choice.currentBackgroundId) {
        const int side = Config::fingers(0.5);
        add(make<Picture>(makeIcon(IconId::CheckOnIcon, side, side)),
            box.bottomRight() - QPoint(side, side) - QPoint(gap(), gap()));
    }
    return box;
}
