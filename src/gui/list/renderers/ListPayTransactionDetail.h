#pragma once

#include "gui/list/renderers/PayDetailRow.h"

class QJsonValue;

// Rows about one operation:
//
//     {itype "description", data [{key, description}, ...]}    one or two labelled values
//     {itype "description", isLast true, btnType, code}        the button below them
//     {itype "title", data}
//     {itype "transaction", ...}                               as the server sent it
class ListPayTransactionDetail : public PayDetailRow {
protected:
    int layOut(ListItem& item) override;
    void paint(const ListItem& item) override;

private:
    int layOutPairs(ListItem& item);
    // Gives its end.
    double addPair(ListItem& item, const QJsonValue& pair, double x, int room);
};
