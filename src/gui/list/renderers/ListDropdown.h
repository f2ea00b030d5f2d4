#pragma once

#include "gui/list/renderers/TextRow.h"

// A TextValue, or a record's `name`. See TextRows.cpp.
class ListDropdown : public TextRow {
protected:
    QString textOf(const ListItem& item) const override;
};
