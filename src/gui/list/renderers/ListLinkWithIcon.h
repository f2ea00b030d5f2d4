#pragma once

#include "gui/list/renderers/ListLink.h"

// A line of a menu with the record's icon before it. See TextRows.cpp.
class ListLinkWithIcon : public ListLink {
protected:
    void fill(const ListItem& item) override;
};
