#pragma once

#include "gui/list/renderers/TextRow.h"

// A line of a menu: a LinkRow or LinkVO.
class ListLink : public TextRow {
protected:
    void fill(const ListItem& item, int height, int width) override;
    Label labelOf(const ListItem& item) const;
};
