/*
 * Flattens a JSON object whose counts lie at the top and whose user lies one level deeper.
 */
#include "vo/chat/QuestionUserReactions.h"

#include "utils/Convert.h"

QuestionUserReactions::QuestionUserReactions(const QJsonObject& data)
    : all(Convert::toInt32(data["all"]))
    , mine(Convert::toInt32(data["mine"]))
{
    const QJsonValue user = data["user"];
    // Indexing a value that is no object gives undefined, so a missing user needs no check here.
    uid = Convert::toText(user["uid"]);
    avatar = Convert::toText(user["avatar"]);
    totalMessages = Convert::toInt32(user["totalMessages"]);
    username = Convert::toText(user["username"]);
}
