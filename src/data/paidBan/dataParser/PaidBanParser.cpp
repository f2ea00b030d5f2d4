/*
 * Builds a ban record from the server's JSON, once the three fields it insists on are there. The
 * reason may come in two shapes, and the payer is looked up among the users sent along.
 */
#include "data/paidBan/dataParser/PaidBanParser.h"

#include "sys/applicationError/ApplicationErrors.h"
#include "sys/usersManager/UsersManager.h"
#include "utils/Convert.h"
#include "utils/Json.h"
#include "vo/users/adds/UserBanRavloVO.h"

namespace {
// The id alone, or {"id": .., "text": ..} as a text.
qint32 reasonOf(const QJsonValue& value)
{
    // The text {"id": 3, "text": ".."} gives 3. A bare 7 has no "id" inside, so the value itself
    // is converted.
    const QJsonValue id = Json::parse(Convert::asText(value))["id"];
    return Convert::toInt32(id.isUndefined() ? value : id);
}

std::shared_ptr<UserVO> payerAmong(const QJsonArray& users, const QString& uid)
{
    std::shared_ptr<UserVO> payer;
    // An empty uid matches nobody, even an entry whose own uid is empty. With duplicates the last
    // one wins.
    for (const auto& value : users)
        if (const QJsonObject user = value.toObject(); !uid.isEmpty() && user["uid"] == uid)
            payer = UsersManager::getUserByContactObject(user);
    return payer;
}
}

std::shared_ptr<UserBanRavloVO> PaidBanParser::parse(const QJsonValue& data)
{
    const QJsonObject source = data.toObject();
    // Only the keys must exist: a null under one of them still passes.
    if (!source.contains("canceled") || !source.contains("id") || !source.contains("payer_uid")) {
        ApplicationErrors::add("wrong data format");
        return nullptr;
    }
    const auto ban = make<UserBanRavloVO>();
    ban->canceled = Convert::toNumber(source["canceled"]);
    ban->id = Convert::toNumber(source["id"]);
    ban->payer_uid = Convert::toText(source["payer_uid"]);
    ban->amount = Convert::toInt32(source["amount"]);
    ban->days = Convert::toInt32(source["days"]);
    ban->incognito = Convert::truthy(source["incognito"]);
    // Without the key the record keeps its default reason.
    if (const QJsonValue reason = source["reason"]; !reason.isUndefined())
        ban->reason = reasonOf(reason);
    ban->status = Convert::toText(source["status"]);
    ban->updated = Convert::toNumber(source["updated"]);
    ban->created = Convert::toNumber(source["created"]);
    ban->user_uid = Convert::toText(source["user_uid"]);
    // Needs payer_uid from above; the payer stays null when he is not among the users.
    ban->payer = payerAmong(source["users"].toArray(), ban->payer_uid);
    ban->reqID = Convert::toInt32(source["reqID"]);
    ban->payHash = Convert::toText(source["payHash"]);
    return ban;
}
