/*
 * Removes a picture's message once the user has been asked. It keeps only the chat's uid and the
 * message's id, and looks both up again when it is run.
 */
#include "data/screenAction/customActions/RemoveImageAction.h"

#include "data/screenAction/customActions/ImageContextMenuType.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/askToRemove.h"
#include "sys/overlays/Overlays.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"

namespace {
void closeViewer() { Overlays::close(Overlays::ImageViewer); }
}

RemoveImageAction::RemoveImageAction(const ChatMessageVO& message)
    : m_chatUID(message.chatUID())
    , m_messageId(message.id())
{
    setIconClass(IconId::DeleteIcon);
    setData(make<NumberValue>(int(ImageContextMenuType::REMOVE_MESSAGE)));
}

void RemoveImageAction::execute()
{
    // While the viewer is open the chat may be loaded anew, and with it all its records.
    const auto chat = ChatManager::getChatByUID(m_chatUID);
    // If the chat or the message is gone there is nothing to ask about, and the viewer just
    // closes. Otherwise the closing is handed to askToRemove() as its callback.
    if (const auto message = chat ? chat->getMessageById(m_messageId) : nullptr)
        askToRemove(*message, &closeViewer);
    else
        closeViewer();
}
