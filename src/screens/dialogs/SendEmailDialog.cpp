/*
 * Sets up the inherited input for a mail address, with its own label and text colour.
 */
#include "screens/dialogs/SendEmailDialog.h"

#include "gui/input/Input.h"
#include "langs/Lang.h"
#include "sys/theme/AppTheme.h"

void SendEmailDialog::createView()
{
    InputAlertDialog::createView();
    input->setParams(Lang::enterEmail, QString::fromLatin1(Input::MODE_INPUT));
    input->setTextColor(AppTheme::GREY_DARK);
}
