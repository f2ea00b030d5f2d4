/*
 * Reads the prices by walking a table that pairs each JSON key with the field it fills. The first
 * bad entry ends the walk.
 */
#include "data/paidBan/dataParser/PaidBanConfigParser.h"

#include "data/paidBan/config/PaidBanConfig.h"
#include "sys/applicationError/ApplicationErrors.h"
#include "utils/Convert.h"

#include <QJsonArray>
#include <QJsonObject>

namespace {
// A new price needs a field in PaidBanConfig and a row here; parse() then demands its key.
struct Price {
    const char* key;
    PaidBanCost PaidBanConfig::*cost;
};

constexpr Price prices[] = {
    {"protect", &PaidBanConfig::protect},
    {"remove", &PaidBanConfig::remove},
    {"setAsAnon", &PaidBanConfig::setAsAnon},
    {"set", &PaidBanConfig::setCost},
};
}

std::shared_ptr<PaidBanConfig> PaidBanConfigParser::parse(const QJsonValue& data)
{
    const auto config = make<PaidBanConfig>();
    for (const auto& [key, cost] : prices) {
        const QJsonArray price = data[QLatin1String(key)].toArray();
        // A price is a pair such as [5, "EUR"]. A missing key gives an empty array and fails here
        // too.
        if (price.size() != 2) {
            ApplicationErrors::add("wrong data format");
            return nullptr;
        }
        (*config).*cost = {Convert::toNumber(price[0]), Convert::toText(price[1])};
    }
    return config;
}
