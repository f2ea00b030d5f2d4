#pragma once

#include "gui/components/selector/ChipSelector.h"
#include "sys/signals/Signal.h"

// Any number of choices; a tap takes one in or out. The marks belong to the places, not to the items.
class MultiSelector : public ChipSelector {
public:
    explicit MultiSelector(const QString& layout = QString::fromLatin1(LAYOUT_HORIZONTAL));

    // After a tap: the item chosen, or null when one was taken out.
    Signal<std::shared_ptr<SelectorItemData>> S_ON_SELECT {"MultiSelector.S_ON_SELECT"};

    // Takes it in or out.
    void selectItemIndex(int index, bool needSignal = true);
    bool isIndexSelected(int index) const;
    void deselectAll();
    void selectAll();
    // The one chosen last.
    void deselectLast();
    void selectLastOnly();

    // In the order of choosing.
    const std::vector<int>& selectedIndexes() const { return m_selected; }
    void setSelectedIndexes(const std::vector<int>& indexes);
    // In the order of the items.
    Items getSelectedDataVector() const;

    void dispose() override;

protected:
    bool isChipSelected(int index) const override { return isIndexSelected(index); }
    void onChipTapped(int index) override { selectItemIndex(index); }

private:
    std::vector<int> m_selected {};
};
