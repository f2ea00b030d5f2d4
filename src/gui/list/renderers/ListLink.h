#pragma once

#include "gui/list/renderers/TextRow.h"

// A line of a menu: a LinkRow or LinkVO. See TextRows.cpp.
class ListLink : public TextRow {
protected:
    void fill(const ListItem& item) override;
    Label labelOf(const ListItem& item) const;
};
