/*
 * Finds the channel by uid or takes the current one; a named channel that is missing does not fall
 * back to the current one but leads to the root screen.
 */
#include "screens/chat/channelOf.h"

#include "MobileGui.h"
#include "sys/chatManager/ChatManager.h"
#include "type/Screens.h"
#include "vo/screen/ChatSettingsData.h"

std::shared_ptr<ChatVO> channelOf(const std::shared_ptr<ChatSettingsData>& data)
{
    const bool isNamed = data && !data->chatId.isEmpty();
    const auto channel = isNamed ? ChatManager::getChatByUID(data->chatId) : ChatManager::getCurrentChat();
    if (!channel)
        MobileGui::changeMainScreen(Screens::RootScreen, nullptr, isNamed ? 1 : 0);
    return channel;
}
