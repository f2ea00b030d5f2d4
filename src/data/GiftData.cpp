/*
 * Reads a gift out of a message's JSON and works out its amount. The receiver is looked up through
 * the chat, not taken from the JSON.
 */
#include "data/GiftData.h"

#include "sys/chatManager/ChatManager.h"
#include "sys/usersManager/UsersManager.h"
#include "type/GiftType.h"
#include "utils/Convert.h"
#include "vo/ChatVO.h"

GiftData::GiftData(const QJsonObject& data, const QString& chatUID)
    : type(Convert::toInt32(data["type"]))
    , customValue(Convert::toNumber(data["customValue"]))
    , currency(Convert::toText(data["currency"]))
    , comment(Convert::toText(data["comment"]))
    , recieverSecret(Convert::truthy(data["recieverSecret"]))
{
    const auto chat = ChatManager::getChatByUID(chatUID);
    // Only a chat between two has one clear receiver; otherwise user stays null.
    if (!chat || !chat->isBetweenTwo())
        return;
    if (const auto partner = UsersManager::getInterlocutor(chat)) {
        user = partner->userVO();
        // Either side can hide the receiver: the message's flag or the partner's own secret mode.
        recieverSecret = recieverSecret || partner->secretMode();
    }
}

double GiftData::getValue() const
{
    // Fixed gifts ignore customValue: GIFT_10 with a customValue of 3 is worth 10.
    switch (type) {
    case GiftType::GIFT_5:
        return 5;
    case GiftType::GIFT_10:
        return 10;
    case GiftType::GIFT_25:
        return 25;
    case GiftType::GIFT_50:
        return 50;
    case GiftType::GIFT_X:
    case GiftType::MONEY_TRANSFER:
    case GiftType::FIXED_TIPS:
        return customValue;
    default:
        return 1;
    }
}
