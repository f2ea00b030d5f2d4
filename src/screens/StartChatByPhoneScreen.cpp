/*
 * Adds one action to the phone search, a chat with the person found, and opens it as an existing
 * chat or, if there is none, from the user's uid alone.
 */
#include "screens/StartChatByPhoneScreen.h"

#include "MobileGui.h"
#include "langs/Lang.h"
#include "screens/phoneSearch/UserSearchResult.h"
#include "sys/chatManager/ChatManager.h"
#include "type/Screens.h"
#include "vo/users/ContactVO.h"

StartChatByPhoneScreen::StartChatByPhoneScreen()
    : PhoneSearchScreen(Screens::StartChatByPhoneScreen, Lang::startChatByPhoneNumber)
{
}

PhoneSearchScreen::Action StartChatByPhoneScreen::actionFor(State state)
{
    // Other states get an empty Action. startChat needs this, as it reads the card's data without
    // a null test.
    if (state != State::Found)
        return {};
    return {Lang::startChat, bind<&StartChatByPhoneScreen::startChat>(this)};
}

void StartChatByPhoneScreen::startChat()
{
    const QStringList users {card()->getData()->uid()};
    const auto data = make<ChatScreenData>();
    data->chatVO = ChatManager::getChatWithUsersList(users);
    // With no chat at hand, the type and the uids tell the chat screen whom to talk to.
    if (!data->chatVO) {
        data->type = ChatScreenType::User;
        data->usersUIDs = users;
    }
    data->backScreen = &Screens::RootScreen;
    MobileGui::showChatScreen(data);
}
