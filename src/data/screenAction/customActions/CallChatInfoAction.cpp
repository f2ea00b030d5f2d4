/*
 * Shows the info panel if the current screen offers one, and disposes itself either way.
 */
#include "data/screenAction/customActions/CallChatInfoAction.h"

#include "MobileGui.h"
#include "screens/base/ScreenManager.h"
#include "screens/chat/IChatInfo.h"

void CallChatInfoAction::execute()
{
    if (const auto chat = std::dynamic_pointer_cast<IChatInfo>(MobileGui::centerScreen->currentScreen()))
        chat->showInfo();
    dispose();
}
