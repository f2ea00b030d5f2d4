/*
 * If the centre's current screen is a chat host, has it show its info; either way the action then
 * ends.
 */
#include "data/screenAction/customActions/CallChatInfoAction.h"

#include "MobileGui.h"
#include "screens/base/ScreenManager.h"
#include "screens/chat/IChatHost.h"

void CallChatInfoAction::execute()
{
    if (const auto chat = std::dynamic_pointer_cast<IChatHost>(MobileGui::centerScreen->currentScreen()))
        chat->showInfo();
    dispose();
}
