#include "screens/chat/openChat.h"

#include "sys/chatManager/ChatManager.h"
#include "vo/QuestionVO.h"
#include "vo/screen/ChatScreenData.h"

void openChat(const ChatScreenData& data)
{
    switch (data.type) {
    case ChatScreenType::Chat:
        return data.chatVO ? ChatManager::openChatByVO(data.chatVO) : ChatManager::openChatByUID(data.chatUID);
    case ChatScreenType::User:
        return ChatManager::openChatByUserUIDs(data.usersUIDs);
    case ChatScreenType::Company:
        return ChatManager::openChatByPID(data.pid);
    case ChatScreenType::OrbifynId:
        return ChatManager::openChatByOrbifynID(data.orbifynid);
    case ChatScreenType::Que:
        return data.question ? ChatManager::openChatByQuestionUID(data.question->uid())
                             : ChatManager::openChatByUID(data.chatUID);
    }
}
