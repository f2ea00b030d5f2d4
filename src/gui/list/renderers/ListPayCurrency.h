#pragma once

#include "gui/list/renderers/TextRow.h"

// A TextValue, or a record's `label`.
class ListPayCurrency : public TextRow {
protected:
    QString textOf(const ListItem& item) const override;
};
