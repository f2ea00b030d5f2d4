#pragma once

#include "screens/base/BaseScreen.h"
#include "sys/dialogManager/DialogManager.h"

// How a dialog ends by a tap. Whoever hears the report may have closed it himself, or opened the next one.
template <class Report> void reportAndClose(const BaseScreen& dialog, Report report)
{
    if (dialog.isDisposed())
        return;
    report();
    if (!dialog.isDisposed())
        DialogManager::closeDialog();
}
