#pragma once

#include "sys/payments/vo/PayRecord.h"

// The next page of a list of operations. It may begin with some that the page before had already: each new operation
// moves the others down.
void appendPage(PayRecords& rows, const PayRecords& page);
