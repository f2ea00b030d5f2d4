/*
 * Lays out one picture per item and turns a tap into the index of the chip under it. New items or
 * a new width rebuild everything through drawAll(), while drawChip() only swaps the bitmap of one
 * chip. How a chip looks comes from the renderer, and whether it is selected from the subclass by
 * isChipSelected(). Taps arrive between activate() and deactivate().
 */
#include "gui/components/selector/ChipSelector.h"

#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "sys/pointerManager/PointerManager.h"

ChipSelector::ChipSelector(const QString& layout, ISelectorItem renderer)
    : m_layout(layout)
    , m_renderer(renderer)
{
}

void ChipSelector::setDataProvider(const Items& items)
{
    m_items = items;
    drawAll();
}

void ChipSelector::setMaxWidth(double width)
{
    m_maxWidth = width;
    drawAll();
}

std::shared_ptr<SelectorItemData> ChipSelector::itemAt(int index) const
{
    return index >= 0 && index < int(m_items.size()) ? m_items[std::size_t(index)] : nullptr;
}

std::shared_ptr<ImageBitmapData> ChipSelector::render(int index) const
{
    return m_renderer(itemAt(index), isChipSelected(index));
}

void ChipSelector::clear()
{
    // The list is emptied before the first chip is destroyed, so m_chips holds no picture that is
    // already gone.
    for (const auto& chip : std::exchange(m_chips, {}))
        UI::destroy(chip);
}

void ChipSelector::drawAll()
{
    clear();
    if (m_maxWidth <= 0 || !m_renderer)
        return;
    const bool isVertical = m_layout == QLatin1String(LAYOUT_VERTICAL);
    double x = 0;
    double y = isVertical ? m_gap : 0;
    for (int i = 0; i < int(m_items.size()); ++i) {
        const auto chip = make<Picture>(render(i));
        // With a width of 300, a gap of 10 and chips of 120, the third would reach 260 + 120 = 380
        // and starts a new row. The first chip stays where it is even if it is too wide.
        if (!isVertical && i > 0 && x + chip->width() > m_maxWidth) {
            x = 0;
            y += chip->height() + m_gap;
        }
        chip->setPosition(x, y);
        (isVertical ? y : x) += (isVertical ? chip->height() : chip->width()) + m_gap;
        addChild(chip);
        m_chips.push_back(chip);
    }
}

void ChipSelector::drawChip(int index)
{
    if (index < 0 || index >= int(m_chips.size()))
        return;
    const auto& chip = m_chips[std::size_t(index)];
    // The neighbours are not moved, so this relies on the renderer giving both states the same
    // size.
    UI::replaceBitmap(*chip, render(index));
}

void ChipSelector::activate() { PointerManager::addTap(this, bind<&ChipSelector::onTap>(this)); }

void ChipSelector::deactivate() { PointerManager::removeTap(this, bind<&ChipSelector::onTap>(this)); }

void ChipSelector::onTap(PointerEvent& event)
{
    // The chips' bounds are compared in this sprite's own coordinates. A tap in a gap hits none
    // and does nothing.
    const QPointF point = fromStage(event.stage);
    for (std::size_t i = 0; i < m_chips.size(); ++i) {
        if (m_chips[i]->measure().contains(point)) {
            onChipTapped(int(i));
            return;
        }
    }
}

void ChipSelector::dispose()
{
    deactivate();
    m_items.clear();
    clear();
    removeFromParent();
}
