/*
 * Turns a payment task into the JSON request to send, with the receiver's form chosen by the task
 * type and by whether a uid is known.
 */
#include "sys/payments/advancedPayments/vo/PayTaskVO.h"

QJsonObject& PayTaskVO::generateRequestObject()
{
    m_request["amount"] = amount;
    m_request["currency"] = currency;
    m_request["from"] = from_wallet;
    if (taskType == TASK_TYPE_PAY_MERCH) {
        m_request["to"] = "morvane";
        return m_request;
    }
    const bool isInvoiceByPhone = taskType == TASK_TYPE_PAY_INVOICE_BY_PHONE;
    // An invoice by phone goes to to_phone even when to_uid is set; the other types do so only for
    // an empty to_uid.
    const bool byPhone = isInvoiceByPhone || to_uid.isEmpty();
    m_request["to_type"] = byPhone ? "phone" : "bquid";
    m_request["to"] = byPhone ? to_phone : to_uid;
    if (!byPhone)
        m_request["from_uid"] = from_uid;
    if (isInvoiceByPhone)
        m_request["message"] = messageText;
    else if (taskType == TASK_TYPE_PAY_GIFT_BY_UID)
        m_request["message"] = messageText.isEmpty() ? QStringLiteral("Gift") : messageText;
    else if (taskType == TASK_TYPE_PAY_PUZZLE_BY_UID)
        m_request["message"] = "Puzzle";
    return m_request;
}
