#include "data/screenAction/customActions/CreateChatAction.h"

#include "MobileGui.h"
#include "type/Screens.h"

void CreateChatAction::execute()
{
    MobileGui::changeMainScreen(Screens::SelectContactsScreen);
    dispose();
}
