/*
 * Lays out square cells in a row and gives the item one tap zone per cell, named "0", "1" and so
 * on. The zone hit last tells addCell() which cell is touched. One view is reused, so each call
 * replaces what the call before drew.
 */
#include "gui/list/renderers/CellRowRenderer.h"

#include "gui/list/ListItem.h"

std::shared_ptr<Node> CellRowRenderer::getView(ListItem& item, int, int width, bool)
{
    m_view->removeChildren();
    const Shape shape = shapeOf(item);
    const int side = cellSide(shape, width);
    // Three columns of 100 with gaps of 5 in a width of 320 leave 10, so the first starts at 5.
    const int left = (width - shape.columns * side - (shape.columns - 1) * gap()) / 2;
    // Reading forgets it, but the screen wants it too.
    const auto last = item.getLastHitZoneObject();
    item.setLastHitZone(last);

    std::vector<HitZoneData> zones;
    for (int i = 0; i < shape.cells; ++i) {
        const QString name = QString::number(i);
        const QRect zone = addCell(item, i, {left + i * (side + gap()), 0, side, side}, last && last->type == name);
        zones.push_back({.type = name, .x = zone.x(), .y = zone.y(), .width = zone.width(), .height = zone.height()});
    }
    item.setHitZones(std::move(zones));
    return m_view;
}

void CellRowRenderer::add(const std::shared_ptr<Node>& node, QPoint place)
{
    node->setPosition(place.x(), place.y());
    m_view->addChild(node);
}
