/*
 * Builds the data for a chat with a single user, sets the way back and then shows it.
 */
#include "data/screenAction/customActions/StartChatWithUidAction.h"

#include "MobileGui.h"

void StartChatWithUidAction::execute()
{
    const auto chat = make<ChatScreenData>();
    chat->type = ChatScreenType::User;
    chat->usersUIDs = {TextValue::of(additionalData)};
    MobileGui::setBackToMainScreen(*chat);
    MobileGui::showChatScreen(chat);
}
