/*
 * Puts the ban record from data into a dialog's data and opens the ban popup with it.
 */
#include "data/screenAction/customActions/ShowBanInfoAction.h"

#include "sys/dialogManager/DialogManager.h"
#include "type/Screens.h"

void ShowBanInfoAction::execute()
{
    const auto dialog = make<RecordDialogData>();
    dialog->record = data;
    DialogManager::showDialog(Screens::BanInfoPopup, dialog);
}
