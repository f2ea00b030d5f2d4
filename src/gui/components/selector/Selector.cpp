/*
 * Keeps a single chosen index, and a tap moves it through setSelectedItemIndex().
 */
#include "gui/components/selector/Selector.h"

#include "gui/components/selector/TextSelectorItem.h"

Selector::Selector(const QString& layout, int selectedItemIndex)
    : ChipSelector(layout, &TextSelectorItem::render)
    , m_selected(selectedItemIndex)
{
}

void Selector::setSelectedItemIndex(int index)
{
    if (index == m_selected)
        return;
    // The index must change before the drawing, since render() asks isChipSelected(). An index
    // without a chip is stored, but nothing is drawn for it.
    const int before = std::exchange(m_selected, index);
    drawChip(before);
    drawChip(index);
}

QJsonValue Selector::getSelectedData() const
{
    const auto item = itemAt(m_selected);
    return item ? item->data : QJsonValue();
}
