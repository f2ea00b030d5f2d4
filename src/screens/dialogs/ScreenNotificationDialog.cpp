/*
 * Puts the fixed text and the only button into the data before ScreenAlertDialog takes it over.
 */
#include "screens/dialogs/ScreenNotificationDialog.h"

#include "langs/Lang.h"

void ScreenNotificationDialog::initScreen(const std::shared_ptr<ScreenData>& data)
{
    if (const auto given = std::dynamic_pointer_cast<DialogData>(data)) {
        given->text = Lang::userInvitedText;
        given->buttons = {Lang::textOk};
    }
    ScreenAlertDialog::initScreen(data);
}
