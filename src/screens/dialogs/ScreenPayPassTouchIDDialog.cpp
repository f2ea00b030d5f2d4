/*
 * Turns the general input dialog into one for a password, by label and mode.
 */
#include "screens/dialogs/ScreenPayPassTouchIDDialog.h"

#include "gui/input/Input.h"
#include "langs/Lang.h"

void ScreenPayPassTouchIDDialog::createView()
{
    InputAlertDialog::createView();
    input->setParams(Lang::enterPassword, Input::MODE_PASSWORD);
}
