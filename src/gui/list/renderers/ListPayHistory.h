#pragma once

#include "gui/list/renderers/PayRow.h"

// An operation of the account, as the server sent it.
class ListPayHistory : public PayRow {
public:
    std::optional<std::size_t> heightKey(const ListItem&) const override { return 0; }

protected:
    int layOut(ListItem& item) override;
    void paint(const ListItem& item) override;

private:
    double m_tagTop = 0; // from laying out to painting
};
