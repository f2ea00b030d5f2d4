/*
 * Opens the contact selection under the title for starting a chat, then disposes itself.
 */
#include "data/screenAction/customActions/CreateChatAction.h"

#include "MobileGui.h"
#include "langs/Lang.h"
#include "type/Screens.h"
#include "vo/screen/TitledScreenData.h"

void CreateChatAction::execute()
{
    MobileGui::changeMainScreen(Screens::SelectContactsScreen, make<TitledScreenData>(Lang::startChatWith));
    dispose();
}
