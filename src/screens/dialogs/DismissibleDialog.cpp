/*
 * Adds the switch to a popup dialog and reports its state together with the chosen id; closing by
 * the button reports -1. createView() only makes the switch: a subclass still has to call
 * createSwitch() with a width and put it in its place.
 */
#include "screens/dialogs/DismissibleDialog.h"

#include "Config.h"
#include "gui/button/OptionSwitcher.h"
#include "langs/Lang.h"
#include "screens/dialogs/reportAndClose.h"

int DismissibleDialog::switchHeight() { return Config::fingers(0.8); }

void DismissibleDialog::createView()
{
    PopupDialogBase::createView();
    m_switch = make<OptionSwitcher>();
    container->addChild(m_switch);
}

void DismissibleDialog::createSwitch(int width)
{
    m_switch->create({.width = width, .height = switchHeight(), .label = Lang::doNotShowAgain});
}

void DismissibleDialog::answer(int id)
{
    reportAndClose(*this, [this, id] {
        if (const auto data = dataAs<InfoDialogData>())
            data->onChoice({id, m_switch->isSelected()});
    });
}

void DismissibleDialog::activateScreen()
{
    PopupDialogBase::activateScreen();
    // The base decides whether the dialog really becomes active; the switch follows it.
    if (_isActivated)
        m_switch->activate();
}

void DismissibleDialog::deactivateScreen()
{
    if (_isDisposed)
        return;
    PopupDialogBase::deactivateScreen();
    m_switch->deactivate();
}

void DismissibleDialog::dispose()
{
    // Checked before the base call, so a second dispose() does not reach the switch again.
    if (_isDisposed)
        return;
    PopupDialogBase::dispose();
    m_switch->dispose();
}
