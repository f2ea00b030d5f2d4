/*
 * Copies the three values of a transfer out of a JSON object when it is built and keeps nothing of
 * the object itself.
 */
#pragma once

#include "platform/Object.h"
#include "utils/Convert.h"

#include <QJsonObject>

// Tells that money was sent.
class MoneyTransferMessageVO : public Object {
public:
    explicit MoneyTransferMessageVO(const QJsonObject& data)
        : amount(Convert::toNumber(data["amount"]))
        , currency(Convert::toText(data["currency"]))
        , comment(Convert::toText(data["comment"]))
    {
    }

    double amount;
    QString currency;
    QString comment;
};
