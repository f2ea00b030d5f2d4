#include "screens/base/ScreenFactory.h"

#include "screens/AuthScreen.h"
#include "screens/ChatScreen.h"
#include "screens/FindUserScreen.h"
#include "screens/RootScreen.h"
#include "screens/SettingsScreen.h"
#include "screens/StartChatByPhoneScreen.h"
#include "screens/UserProfileScreen.h"
#include "screens/chat/selectAdressee/SelectAdresseeScreen.h"
#include "screens/dialogs/DialogDropDown.h"
#include "screens/dialogs/EditUserNameDialog.h"
#include "screens/dialogs/InfoDialog.h"
#include "screens/dialogs/ScreenAlertDialog.h"
#include "screens/dialogs/ScreenAlertTextDialog.h"
#include "screens/dialogs/ScreenChangePayPassDialog.h"
#include "screens/dialogs/ScreenCountryPicker.h"
#include "screens/dialogs/ScreenLinksDialog.h"
#include "screens/dialogs/ScreenNotificationDialog.h"
#include "screens/dialogs/ScreenPayDialog.h"
#include "screens/dialogs/ScreenPayPassDialog.h"
#include "screens/dialogs/ScreenPhonePicker.h"
#include "screens/dialogs/newDialogs/ScreenSelectItemPopup.h"
#include "screens/innerScreens/InnerChannelsScreen.h"
#include "screens/innerScreens/InnerChatScreen.h"
#include "screens/innerScreens/InnerContactScreen.h"
#include "screens/userProfile/EditUserInfoScreen.h"
#include "type/Screens.h"

#include <map>

namespace {
std::map<const ScreenClass*, ScreenFactory::Maker>& makers()
{
    static auto* table = new std::map<const ScreenClass*, ScreenFactory::Maker> {
        {&Screens::AuthScreen, &ScreenFactory::makerOf<AuthScreen>},
        {&Screens::RootScreen, &ScreenFactory::makerOf<RootScreen>},
        {&Screens::ChatScreen, &ScreenFactory::makerOf<ChatScreen>},
        {&Screens::SelectAdresseeScreen, &ScreenFactory::makerOf<SelectAdresseeScreen>},
        {&Screens::InnerChatScreen, &ScreenFactory::makerOf<InnerChatScreen>},
        {&Screens::InnerChannelsScreen, &ScreenFactory::makerOf<InnerChannelsScreen>},
        {&Screens::InnerContactScreen, &ScreenFactory::makerOf<InnerContactScreen>},
        {&Screens::SettingsScreen, &ScreenFactory::makerOf<SettingsScreen>},
        {&Screens::UserProfileScreen, &ScreenFactory::makerOf<UserProfileScreen>},
        {&Screens::EditUserInfoScreen, &ScreenFactory::makerOf<EditUserInfoScreen>},
        {&Screens::FindUserScreen, &ScreenFactory::makerOf<FindUserScreen>},
        {&Screens::StartChatByPhoneScreen, &ScreenFactory::makerOf<StartChatByPhoneScreen>},
        {&Screens::EditUserNameDialog, &ScreenFactory::makerOf<EditUserNameDialog>},
        {&Screens::ScreenAlertDialog, &ScreenFactory::makerOf<ScreenAlertDialog>},
        {&Screens::ScreenAlertTextDialog, &ScreenFactory::makerOf<ScreenAlertTextDialog>},
        {&Screens::ScreenLinksDialog, &ScreenFactory::makerOf<ScreenLinksDialog>},
        {&Screens::ScreenNotificationDialog, &ScreenFactory::makerOf<ScreenNotificationDialog>},
        {&Screens::ScreenPayDialog, &ScreenFactory::makerOf<ScreenPayDialog>},
        {&Screens::ScreenPayPassDialog, &ScreenFactory::makerOf<ScreenPayPassDialog>},
        {&Screens::ScreenChangePayPassDialog, &ScreenFactory::makerOf<ScreenChangePayPassDialog>},
        {&Screens::ScreenSelectItemPopup, &ScreenFactory::makerOf<ScreenSelectItemPopup>},
        {&Screens::DialogDropDown, &ScreenFactory::makerOf<DialogDropDown>},
        {&Screens::ScreenCountryPicker, &ScreenFactory::makerOf<ScreenCountryPicker>},
        {&Screens::ScreenPhonePicker, &ScreenFactory::makerOf<ScreenPhonePicker>},
        {&Screens::InfoDialog, &ScreenFactory::makerOf<InfoDialog>},
    };
    return *table;
}
}

bool ScreenFactory::knows(const ScreenClass& screen) { return makers().contains(&screen); }

std::shared_ptr<BaseScreen> ScreenFactory::create(const ScreenClass& screen) { return makers().at(&screen)(); }

void ScreenFactory::add(const ScreenClass& screen, Maker maker) { makers()[&screen] = maker; }
