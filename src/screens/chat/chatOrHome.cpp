/*
 * Looks a chat up by its uid, or takes the current one when the id is empty; after a null the main
 * screen has already been changed, so callers should stop.
 */
#include "screens/chat/chatOrHome.h"

#include "MobileGui.h"
#include "sys/chatManager/ChatManager.h"
#include "type/Screens.h"
#include "vo/screen/ChatSettingsData.h"

std::shared_ptr<ChatVO> chatOrHome(const std::shared_ptr<ChatSettingsData>& data)
{
    const bool isNamed = data && !data->chatId.isEmpty();
    const auto chat = isNamed ? ChatManager::getChatByUID(data->chatId) : ChatManager::getCurrentChat();
    if (!chat)
        MobileGui::changeMainScreen(Screens::RootScreen, nullptr, isNamed ? 1 : 0);
    return chat;
}
