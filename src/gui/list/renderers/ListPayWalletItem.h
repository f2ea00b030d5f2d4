#pragma once

#include "gui/list/renderers/PayRow.h"

// A wallet to choose: flag, number and balance. See WalletRows.cpp.
class ListPayWalletItem : public PayRow {
protected:
    int layOut(ListItem& item) override;
    void paint(const ListItem& item) override;
};
