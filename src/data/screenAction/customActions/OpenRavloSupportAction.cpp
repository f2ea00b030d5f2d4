#include "data/screenAction/customActions/OpenRavloSupportAction.h"

#include "Config.h"
#include "MobileGui.h"
#include "type/Screens.h"

void OpenRavloSupportAction::execute()
{
    const auto chat = make<ChatScreenData>();
    chat->type = ChatScreenType::Company;
    chat->pid = Config::EP_RAVLO;
    chat->backScreen = &Screens::RootScreen;
    MobileGui::showChatScreen(chat);
    dispose();
}
