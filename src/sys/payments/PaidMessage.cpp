/*
 * Keeps the invoice or puzzle of a chat message as it stood, and tells later whether its status
 * has changed. The comparison is the same for the message loaded in the app and for a fresh copy
 * from the server.
 */
#include "sys/payments/PaidMessage.h"

#include "sys/chatManager/ChatManager.h"
#include "sys/php/PHP.h"
#include "utils/Convert.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"

#include <QJsonArray>

PaidMessage PaidMessage::of(const ChatMessageVO& message)
{
    PaidMessage paid;
    paid.id = message.id();
    paid.chatUID = message.chatUID();
    if (const auto& payload = message.systemMessageVO()) {
        paid.invoice = payload->invoiceVO();
        paid.puzzle = payload->puzzleVO();
    }
    return paid;
}

bool PaidMessage::hasChanged() const
{
    const auto chat = ChatManager::getChatByUID(chatUID);
    const auto message = chat ? chat->getMessageById(id) : nullptr;
    if (!message)
        return false;
    message->decrypt(chat->chatSecurityKey(), chat->pin());
    // A message that now carries neither invoice nor puzzle counts as unchanged.
    return differsFrom(of(*message));
}

void PaidMessage::askWhetherChanged(const Answer<std::optional<bool>>& reply) const
{
    const auto chat = ChatManager::getChatByUID(chatUID);
    if (!chat)
        return reply(false);
    PHP::chat_getMessages(
        [=, paid = *this](const PHPRespond& respond) {
            // A failed request must not pass for "unchanged", so it gets a value of its own.
            if (respond.error)
                return reply(std::nullopt);
            for (const QJsonValue& row : Convert::toList(respond.data["messages"]))
                if (Convert::toNumber(row["id"]) == paid.id) {
                    const auto message = make<ChatMessageVO>(row.toObject());
                    message->decrypt(chat->chatSecurityKey(), chat->pin());
                    return reply(paid.differsFrom(of(*message)));
                }
            reply(true); // it was taken back
        },
        chatUID, {}, Convert::toInt64(id) + 1, chat->type());
}
