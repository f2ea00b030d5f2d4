/*
 * Fills a reaction from the members of a JSON object that have the fields' names, each converted
 * through Convert.
 */
#include "vo/chat/ChatMessageReaction.h"

#include "utils/Convert.h"

ChatMessageReaction::ChatMessageReaction(const QJsonObject& data)
    : id(Convert::toNumber(data["id"]))
    , reaction(Convert::toText(data["reaction"]))
    , userUID(Convert::toText(data["userUID"]))
    , username(Convert::toText(data["username"]))
    , chatUID(Convert::toText(data["chatUID"]))
{
}
