#pragma once

#include "gui/list/renderers/TextRow.h"

// A TextValue, or a record's `label`. See TextRows.cpp.
class ListPayCurrency : public TextRow {
protected:
    QString textOf(const ListItem& item) const override;
};
