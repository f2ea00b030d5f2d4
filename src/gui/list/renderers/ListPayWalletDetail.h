#pragma once

#include "gui/list/renderers/PayDetailRow.h"

// Rows about one wallet:
//
//     {itype "wallet", balance, currency}
//     {itype "description", description}    with a pencil
//     {itype "title", data}
//     {itype "transaction", ...}            a line of the statement, as the server sent it
class ListPayWalletDetail : public PayDetailRow {
protected:
    int layOut(ListItem& item) override;
    void paint(const ListItem& item) override;

private:
    int layOutBalance(const PayRecord& wallet);
    int layOutDescription(const PayRecord& wallet);
};
