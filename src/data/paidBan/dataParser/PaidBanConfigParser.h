#pragma once

#include <QJsonValue>

#include <memory>

class PaidBanConfig;

// One bad price spoils the table: null, and an internal error.
class PaidBanConfigParser {
public:
    static std::shared_ptr<PaidBanConfig> parse(const QJsonValue& data);
};
