#pragma once

#include "gui/components/selector/ChipSelector.h"

// One choice out of several. Tells nobody: the owner asks for the choice when he needs it.
class Selector : public ChipSelector {
public:
    explicit Selector(const QString& layout = QString::fromLatin1(LAYOUT_HORIZONTAL), int selectedItemIndex = 0);

    int selectedItemIndex() const { return m_selected; }
    void setSelectedItemIndex(int index);
    // Null without a choice.
    QJsonValue getSelectedData() const;

protected:
    bool isChipSelected(int index) const override { return index == m_selected; }
    void onChipTapped(int index) override { setSelectedItemIndex(index); }

private:
    int m_selected;
};
