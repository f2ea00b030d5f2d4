#include "sys/chatManager/askToRemove.h"

#include "langs/Lang.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/ifAgreed.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"

void askToRemove(const ChatMessageVO& message, const Callback<>& onAgreed)
{
    // While the dialog is open the chat may be loaded anew, and with it all its records.
    const auto remove = [chatUID = message.chatUID(), id = message.id(), onAgreed] {
        const auto chat = ChatManager::getChatByUID(chatUID);
        if (const auto now = chat ? chat->getMessageById(id) : nullptr)
            ChatManager::removeMessage(now);
        onAgreed();
    };
    DialogManager::alert({
        .title = Lang::textConfirm,
        .text = Lang::alertConformDeleteMessage,
        .buttons = {Lang::textDelete.text().toUpper(), Lang::textCancel},
        .callback = ifAgreed(remove),
    });
}
