#pragma once

#include "gui/list/renderers/PayRow.h"

// A card to choose: its number, state and balance. A card with the number 0 offers to issue a new one.
class ListPayCard : public PayRow {
protected:
    int layOut(ListItem& item) override;
    void paint(const ListItem& item) override;
    virtual bool showsBalance() const { return true; }
};
