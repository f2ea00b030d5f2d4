#include "data/screenAction/customActions/StartChatWithUidAction.h"

#include "MobileGui.h"
#include "screens/base/ScreenManager.h"

void StartChatWithUidAction::execute()
{
    const auto chat = make<ChatScreenData>();
    chat->type = ChatScreenType::User;
    chat->usersUIDs = {TextValue::of(additionalData)};
    chat->backScreen = MobileGui::centerScreen->currentScreenClass();
    if (const auto& screen = MobileGui::centerScreen->currentScreen())
        chat->backScreenData = screen->data();
    MobileGui::showChatScreen(chat);
}
