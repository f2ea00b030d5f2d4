/*
 * Maps the type of a payment task to the function that sends it, the signal that answers it and
 * the rules for its end.
 */
#include "sys/payments/PaymentKind.h"

#include "sys/payments/advancedPayments/vo/PayTaskVO.h"

#include <algorithm>

namespace {
using enum PaymentKind::Success;

constexpr PaymentKind invoice(const char* taskType)
{
    return {taskType, EndsWithNotice, false, false, &PayManager::callInvoiceTransfer,
        &PayManager::S_INVOICE_TRANSFER_RESPOND};
}

// The two flags go by position, staysWithoutPassword first; swapped ones would still compile.
// Merch sets both, a gift the first alone.
constexpr PaymentKind kinds[] {
    invoice(PayTaskVO::TASK_TYPE_PAY_INVOICE_BY_UID),
    invoice(PayTaskVO::TASK_TYPE_PAY_INVOICE_BY_PHONE),
    {PayTaskVO::TASK_TYPE_PAY_PUZZLE_BY_UID, IsSeen, false, false, &PayManager::callInvoiceTransfer,
        &PayManager::S_INVOICE_TRANSFER_RESPOND},
    {PayTaskVO::TASK_TYPE_PAY_GIFT_BY_UID, IsSeen, true, false, &PayManager::callInvoiceTransfer,
        &PayManager::S_INVOICE_TRANSFER_RESPOND},
    {PayTaskVO::TASK_TYPE_PAY_MERCH, ToldByBuyer, true, true, &PayManager::callMerchTransfer,
        &PayManager::S_MERCH_TRANSFER_RESPOND},
};
}

const PaymentKind& PaymentKind::of(const PayTaskVO& task)
{
    const auto* const kind = std::ranges::find_if(
        kinds, [&](const PaymentKind& each) { return task.taskType == QLatin1String(each.taskType); });
    // An unknown type is handled as the first row, so that row has to stay an invoice. The
    // reference points into the static table and remains valid.
    return kind == std::end(kinds) ? kinds[0] : *kind;
}
