#include "screens/chat/ChatEndWatch.h"

#include "MobileGui.h"
#include "platform/Delayed.h"
#include "sys/auth/Auth.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/chatManager/ChatManager.h"
#include "type/Screens.h"
#include "vo/ChatVO.h"

void ChatEndWatch::construct()
{
    ChatManager::S_LATEST.add(bind<&ChatEndWatch::onList>(this));
    ChannelsManager::S_CHANNELS.add(bind<&ChatEndWatch::onList>(this));
}

// The chat leaves the list first and ends then.
void ChatEndWatch::onList()
{
    Delayed::cancel(bind<&ChatEndWatch::look>(this));
    Delayed::frames(1, bind<&ChatEndWatch::look>(this));
}

void ChatEndWatch::look()
{
    if (m_chat->isDisposed() && Auth::hasSession())
        MobileGui::changeMainScreen(Screens::RootScreen, nullptr, 1);
}
