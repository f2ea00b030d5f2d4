#pragma once

#include "gui/list/renderers/TextRow.h"

// A Country with its calling code, or the SectionTitle above those with one initial. See TextRows.cpp.
class ListCountry : public TextRow {
public:
    int getHeight(ListItem& item, int width) override;

protected:
    void fill(const ListItem& item) override;
};
