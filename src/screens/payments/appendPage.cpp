#include "screens/payments/appendPage.h"

#include <algorithm>

namespace {
// Its status may be another one by now. The entries of a wallet have no uid.
bool isSame(const PayRecord& one, const PayRecord& other)
{
    return one.has("UID") ? one.text("UID") == other.text("UID") : one.fields == other.fields;
}
}

void appendPage(PayRecords& rows, const PayRecords& page)
{
    const PayRecords before = rows;
    std::ranges::copy_if(page, std::back_inserter(rows), [&](const std::shared_ptr<PayRecord>& record) {
        return std::ranges::none_of(before, [&](const auto& known) { return isSame(*record, *known); });
    });
}
