/*
 * Compares uids with the current chat; without one nothing is open.
 */
#include "sys/chatManager/isOpenChat.h"

#include "sys/chatManager/ChatManager.h"
#include "vo/ChatVO.h"

bool isOpenChat(const QString& uid)
{
    const auto open = ChatManager::getCurrentChat();
    return open && open->uid() == uid;
}
