#pragma once

#include "gui/list/renderers/PayRow.h"

// A wallet as a large tile with its description. See WalletRows.cpp.
class ListPayWalletItemAdvanced : public PayRow {
protected:
    int layOut(ListItem& item) override;
    void paint(const ListItem& item) override;
};
