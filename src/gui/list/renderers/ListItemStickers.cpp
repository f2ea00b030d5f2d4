/*
 * Draws a row of stickers in cells of a fixed size and shows by shading and fading which one is
 * touched. A sticker's own wasDown flag also decides its look, so the picture can be faded without
 * a touch.
 */
#include "gui/list/renderers/ListItemStickers.h"

#include "Config.h"
#include "gui/list/ListItem.h"
#include "platform/Picture.h"
#include "sys/stickerManager/StickerManager.h"

namespace {
constexpr double waitingAlpha = 0.3;
constexpr double touchedAlpha = 0.05;
}

int ListItemStickers::getHeight(ListItem&, int) { return Config::fingers(1.8); }

CellRowRenderer::Shape ListItemStickers::shapeOf(const ListItem& item) const
{
    const auto row = item.dataAs<StickerRow>();
    return row ? Shape {int(row->cells.size()), row->columns} : Shape();
}

int ListItemStickers::cellSide(const Shape&, int) const { return Config::fingers(1.8); }

QRect ListItemStickers::addCell(const ListItem& item, int index, const QRect& cell, bool touched)
{
    const Sticker& sticker = *item.dataAs<StickerRow>()->cells[std::size_t(index)];
    // The shade is for a touch on a sticker whose wasDown is not set; otherwise fading alone marks
    // it.
    if (touched && !sticker.wasDown) {
        const auto square = make<Sprite>();
        square->graphics().fillRect(0, 0, cell.width(), cell.height(), 0x000000, touchedAlpha);
        add(square, cell.topLeft());
    }
    const int side = Config::fingers(1.6);
    // Without a bitmap the cell stays empty, but its place is still returned below.
    if (const auto bitmap = StickerManager::getLocalStickerVector(sticker.id, side, side)) {
        const auto picture = make<Picture>(bitmap, true);
        picture->setAlpha(touched || sticker.wasDown ? waitingAlpha : 1);
        // Centred by the bitmap's own size, which need not be the side asked for.
        add(picture, cell.center() - QPoint(bitmap->width() / 2, bitmap->height() / 2));
    }
    return cell;
}
