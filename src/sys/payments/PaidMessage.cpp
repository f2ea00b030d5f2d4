#include "sys/payments/PaidMessage.h"

#include "sys/chatManager/ChatManager.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"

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
    const PaidMessage now = of(*message);
    return (now.invoice || now.puzzle) && now.status() != status();
}
