/*
 * Builds a protection record from the server's JSON, or reports an internal error when a needed
 * field is missing.
 */
#include "data/paidBan/dataParser/PaidBanProtectionDataParser.h"

#include "data/paidBan/PaidBanProtectionData.h"
#include "sys/applicationError/ApplicationErrors.h"
#include "utils/Convert.h"

#include <QJsonObject>

std::shared_ptr<PaidBanProtectionData> PaidBanProtectionDataParser::parse(const QJsonValue& data)
{
    const QJsonObject source = data.toObject();
    // The first two keys need only exist, even with null; payer_uid must also pass
    // Convert::isPresent().
    if (!source.contains("canceled") || !source.contains("id") || !Convert::isPresent(source["payer_uid"])) {
        ApplicationErrors::add("wrong data format");
        return nullptr;
    }
    const auto protection = make<PaidBanProtectionData>();
    protection->canceled = Convert::toNumber(source["canceled"]);
    protection->id = Convert::toInt32(source["id"]);
    protection->payer_uid = Convert::toText(source["payer_uid"]);
    return protection;
}
