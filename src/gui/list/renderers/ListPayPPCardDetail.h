#pragma once

#include "gui/list/renderers/PayDetailRow.h"

// Rows about one prepaid card: {itype "title", data}, and {itype "transaction", ...} for a transaction or, without a
// type, for an amount that is on hold.
class ListPayPPCardDetail : public PayDetailRow {
protected:
    int layOut(ListItem& item) override;
    void paint(const ListItem& item) override;
};
