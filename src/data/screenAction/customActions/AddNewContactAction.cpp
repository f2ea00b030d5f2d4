/*
 * Switches the main screen to the user search and reports no outcome.
 */
#include "data/screenAction/customActions/AddNewContactAction.h"

#include "MobileGui.h"
#include "type/Screens.h"

void AddNewContactAction::execute() { MobileGui::changeMainScreen(Screens::FindUserScreen); }
