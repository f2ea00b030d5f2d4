#pragma once

#include "gui/list/renderers/PayRow.h"

// What a list of payments can be narrowed to: a SelectorItemData, with its picture if it has one. See WalletRows.cpp.
class ListPayFilter : public PayRow {
protected:
    int layOut(ListItem& item) override;
    void paint(const ListItem& item) override;
};
