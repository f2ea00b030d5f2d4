#include "screens/chat/leaveChat.h"

#include "MobileGui.h"
#include "sys/chatManager/ChatManager.h"
#include "type/Screens.h"
#include "vo/ChatVO.h"

namespace {
// A message may have been forwarded into the very chat that it came from.
bool leadsTo(const ChatScreenData& data, const ChatVO* chat) { return chat && data.targetUid() == chat->uid(); }
}

void leaveChat(std::shared_ptr<ScreenData> from, int direction)
{
    // The chat may have ended under a picture of it.
    MobileGui::uncoverMainScreen();
    const auto open = ChatManager::getCurrentChat();
    auto to = from ? std::dynamic_pointer_cast<ChatScreenData>(from->backScreenData) : nullptr;
    while (to && from->backScreen == &Screens::ChatScreen && leadsTo(*to, open.get())) {
        from = to;
        to = std::dynamic_pointer_cast<ChatScreenData>(from->backScreenData);
    }
    const ScreenClass* screen = from ? from->backScreen : nullptr;
    const bool isEndedCall = screen == &Screens::CallScreen || screen == &Screens::TalkScreen;
    if (screen == &Screens::ChatScreen && to)
        MobileGui::showChatScreen(to, direction);
    else if (!screen || screen == &Screens::ChatScreen || isEndedCall)
        MobileGui::changeMainScreen(Screens::RootScreen, nullptr, direction);
    else
        MobileGui::changeMainScreen(*screen, from->backScreenData, direction);
}
