#pragma once

#include "gui/list/renderers/TextRow.h"

// A SelectorItemData, with a tick while it is selected. See TextRows.cpp.
class ListSimpleText : public TextRow {
protected:
    void fill(const ListItem& item) override;
};
