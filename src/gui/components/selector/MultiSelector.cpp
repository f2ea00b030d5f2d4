/*
 * Keeps the chosen indexes in the order of choosing and redraws chips as they change. A tap comes
 * from ChipSelector through onChipTapped() to selectItemIndex(), the one place that sends
 * S_ON_SELECT; the methods for many chips redraw all and stay silent.
 */
#include "gui/components/selector/MultiSelector.h"

#include "gui/components/selector/CategorySelectorItem.h"

#include <algorithm>

MultiSelector::MultiSelector(const QString& layout)
    : ChipSelector(layout, &CategorySelectorItem::render)
{
}

bool MultiSelector::isIndexSelected(int index) const
{
    return std::find(m_selected.begin(), m_selected.end(), index) != m_selected.end();
}

void MultiSelector::selectItemIndex(int index, bool needSignal)
{
    // With {2, 0} chosen, index 2 leaves {0}, and the same index again gives {0, 2}: it is now the
    // one chosen last.
    const bool isTakenOut = std::erase(m_selected, index) > 0;
    if (!isTakenOut)
        m_selected.push_back(index);
    drawChip(index);
    if (needSignal)
        S_ON_SELECT.invoke(isTakenOut ? nullptr : itemAt(index));
}

void MultiSelector::setSelectedIndexes(const std::vector<int>& indexes)
{
    m_selected = indexes;
    drawAll();
}

void MultiSelector::deselectAll() { setSelectedIndexes({}); }

void MultiSelector::selectAll()
{
    for (int i = 0; i < int(dataProvider().size()); ++i)
        if (!isIndexSelected(i))
            m_selected.push_back(i);
    drawAll();
}

void MultiSelector::deselectLast()
{
    if (!m_selected.empty())
        selectItemIndex(m_selected.back(), false);
}

void MultiSelector::selectLastOnly()
{
    if (!m_selected.empty())
        setSelectedIndexes({m_selected.back()});
}

ChipSelector::Items MultiSelector::getSelectedDataVector() const
{
    Items chosen;
    // Walking the items rather than m_selected gives their order and passes over indexes beyond
    // the end.
    for (int i = 0; i < int(dataProvider().size()); ++i)
        if (isIndexSelected(i))
            chosen.push_back(itemAt(i));
    return chosen;
}

void MultiSelector::dispose()
{
    S_ON_SELECT.dispose();
    ChipSelector::dispose();
}
