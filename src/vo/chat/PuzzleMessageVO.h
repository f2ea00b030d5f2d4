#pragma once

#include "platform/Object.h"
#include "utils/Convert.h"

#include <QJsonObject>

// The price of a picture that is scrambled until somebody pays.
class PuzzleMessageVO : public Object {
public:
    explicit PuzzleMessageVO(const QJsonObject& data)
        : amount(Convert::toNumber(data["amount"]))
        , currency(Convert::toText(data["currency"]))
        , isPaid(Convert::truthy(data["isPaid"]))
    {
    }

    double amount;
    QString currency;
    bool isPaid;
};
