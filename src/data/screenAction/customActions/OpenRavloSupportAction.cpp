/*
 * Shows the support chat for a configured value, then disposes itself.
 */
#include "data/screenAction/customActions/OpenRavloSupportAction.h"

#include "Config.h"
#include "MobileGui.h"

void OpenRavloSupportAction::execute()
{
    MobileGui::showChatScreen(ChatScreenData::ofSupport(Config::EP_RAVLO));
    dispose();
}
