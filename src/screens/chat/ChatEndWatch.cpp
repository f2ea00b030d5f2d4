#include "screens/chat/ChatEndWatch.h"

#include "MobileGui.h"
#include "platform/Delayed.h"
#include "type/Screens.h"
#include "vo/ChatVO.h"

void ChatEndWatch::construct()
{
    ChatManager::S_CHAT_ENDED.add(bind<&ChatEndWatch::onEnded>(this));
    // The way back may have led to a screen about a chat that has ended. The screen is still being built.
    if (m_chat->isDisposed())
        Delayed::frames(1, bind<&ChatEndWatch::goHome>(this));
}

void ChatEndWatch::onEnded(const ChatManager::Chat& chat)
{
    if (chat == m_chat)
        goHome();
}

void ChatEndWatch::goHome()
{
    MobileGui::uncoverMainScreen();
    MobileGui::changeMainScreen(Screens::RootScreen, nullptr, 1);
}
