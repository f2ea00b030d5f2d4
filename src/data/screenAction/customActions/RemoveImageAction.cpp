#include "data/screenAction/customActions/RemoveImageAction.h"

#include "data/screenAction/customActions/ImageContextMenuType.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/overlays/Overlays.h"
#include "vo/ChatMessageVO.h"

RemoveImageAction::RemoveImageAction(const std::shared_ptr<ChatMessageVO>& message)
    : m_message(message)
{
    setIconClass(IconId::DeleteIcon);
    setData(make<NumberValue>(int(ImageContextMenuType::REMOVE_MESSAGE)));
}

void RemoveImageAction::execute()
{
    if (!m_message)
        return;
    ChatManager::removeMessage(m_message);
    Overlays::close(Overlays::ImageViewer);
}

void RemoveImageAction::dispose()
{
    m_message = nullptr;
    ScreenAction::dispose();
}
