#include "vo/screen/ChatScreenData.h"

#include "vo/ChatVO.h"

QString ChatScreenData::targetUid() const { return chatVO ? chatVO->uid() : chatUID; }

QString ChatScreenData::describe() const { return "chat " + targetUid() + ' ' + ScreenData::describe(); }

void ChatScreenData::dispose()
{
    chatVO = nullptr;
    question = nullptr;
    unfinishedPayTask = nullptr;
    settings = nullptr;
    pid = 0;
    orbifynid = 0;
    usersUIDs.clear();
    chatUID.clear();
    type = ChatScreenType::Chat;
}
