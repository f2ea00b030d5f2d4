/*
 * Turns data that names a chat in one of several ways into a single ChatManager call. A record of
 * the chat goes before the type: the switch runs only when the data holds none and none was found.
 */
#include "screens/chat/openChat.h"

#include "MobileGui.h"
#include "sys/chatManager/ChatManager.h"
#include "type/Screens.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/screen/ChatScreenData.h"

void openChat(ChatScreenData& data)
{
    // The record found is written back into the data, so a later call with the same data skips the
    // lookup.
    if (!data.chatVO && data.type == ChatScreenType::Chat)
        data.chatVO = ChatManager::getChatByUID(data.chatUID);
    // It may have ended while the way back to it was kept.
    if (data.chatVO && data.chatVO->isDisposed())
        return MobileGui::changeMainScreen(Screens::RootScreen, nullptr, 1);
    if (data.chatVO)
        return ChatManager::openChatByVO(data.chatVO);
    switch (data.type) {
    case ChatScreenType::Chat:
        return ChatManager::openChatByUID(data.chatUID);
    case ChatScreenType::User:
        return ChatManager::openChatByUserUIDs(data.usersUIDs);
    case ChatScreenType::Company:
        return ChatManager::openChatByPID(data.pid);
    case ChatScreenType::OrbifynId:
        return ChatManager::openChatByOrbifynID(data.orbifynid);
    case ChatScreenType::Que:
        // Without a question the chat's own id has to do.
        return data.question ? ChatManager::openChatByQuestionUID(data.question->uid())
                             : ChatManager::openChatByUID(data.chatUID);
    }
}
