/*
 * Requests the block of the partner, then removes the current chat if there is one, and reports
 * success. With other data it fails and changes nothing.
 */
#include "data/screenAction/customActions/BlockUserAction.h"

#include "sys/chatManager/ChatManager.h"
#include "sys/usersManager/UsersManager.h"
#include "vo/ChatVO.h"
#include "vo/users/ChatUserVO.h"

void BlockUserAction::execute()
{
    const auto partner = std::dynamic_pointer_cast<ChatUserVO>(data);
    if (!partner)
        return fail();
    UsersManager::changeUserBlock(partner->uid(), UserBlockStatusType::BLOCK);
    if (const auto chat = ChatManager::getCurrentChat())
        ChatManager::removeUser(chat->uid());
    succeed();
}
