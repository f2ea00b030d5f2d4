/*
 * Sets up the inherited input for digits, prompting with XXXX.
 */
#include "screens/dialogs/ScreenActivateCardDialog.h"

#include "gui/input/Input.h"

void ScreenActivateCardDialog::createView()
{
    InputAlertDialog::createView();
    input->setParams("XXXX", Input::MODE_DIGIT);
}
