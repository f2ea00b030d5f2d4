#pragma once

#include <QJsonValue>

#include <memory>

class PaidBanProtectionData;

// Null, and an internal error, for what is no protection.
class PaidBanProtectionDataParser {
public:
    static std::shared_ptr<PaidBanProtectionData> parse(const QJsonValue& data);
};
