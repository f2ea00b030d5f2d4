/*
 * Gives the input its name prompt, once the base has made it.
 */
#include "screens/dialogs/EditUserNameDialog.h"

#include "gui/input/Input.h"
#include "langs/Lang.h"

void EditUserNameDialog::createView()
{
    InputAlertDialog::createView();
    input->setParams(Lang::enterName);
}
