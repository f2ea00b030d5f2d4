#pragma once

#include "platform/Object.h"

#include <QJsonValue>
#include <QString>

#include <vector>

struct ItemAccountLimit {
    QString type {};
    int current = 0;
    int maxLimit = 0;
    QString currency {};

    ItemAccountLimit() = default;
    explicit ItemAccountLimit(const QJsonValue& element); // [type, current, maximum, currency]
};

// What the account may take in, pay out and hold.
class AccountLimit : public Object {
public:
    static constexpr const char* IDENTIFICATION_LIMIT_DEPOSITS = "IDENTIFICATION_LIMIT_DEPOSITS";
    static constexpr const char* IDENTIFICATION_LIMIT_WITHDRAWALS = "IDENTIFICATION_LIMIT_WITHDRAWALS";
    static constexpr const char* INCOMING_LIMIT_AMOUNT_1M = "INCOMING_LIMIT_AMOUNT_1M";
    static constexpr const char* OUTGOING_LIMIT_AMOUNT_1M = "OUTGOING_LIMIT_AMOUNT_1M";
    static constexpr const char* TOTAL_EQUITY_USD = "TOTAL_EQUITY_USD";
    static constexpr const char* SELVORIN_INCOMING_LIMIT_AMOUNT_Q = "SELVORIN_INCOMING_LIMIT_AMOUNT_Q";
    static constexpr const char* TURNOVER_NOKYC_COUNT = "TURNOVER_NOKYC_COUNT"; // these two are not shown
    static constexpr const char* TURNOVER_NOKYC_EUR = "TURNOVER_NOKYC_EUR";

    std::vector<ItemAccountLimit> vector {}; // in the server's order

    void update(const QJsonValue& limits);
};
