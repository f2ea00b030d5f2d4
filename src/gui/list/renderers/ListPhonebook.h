#pragma once

#include "gui/list/renderers/TextRow.h"

// A PhonebookUserVO, or a ContactSearchVO with the searched text marked: a name and the phone below it. See
// TextRows.cpp.
class ListPhonebook : public TextRow {
protected:
    void fill(const ListItem& item) override;
};
