/*
 * Shows a dialog with a single row for pasting, which is disabled when the content is of no use.
 */
#include "screens/payments/offerPaste.h"

#include "data/LinkRow.h"
#include "gui/list/renderers/ListLink.h"
#include "langs/Lang.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/PickerData.h"
#include "type/Screens.h"

void offerPaste(bool isUsable, const Answer<>& paste)
{
    DialogManager::showDialog(Screens::ScreenLinksDialog,
        pickerData<LinkRow>({
            .title = Lang::TEXT_CLIPBOARD,
            .rows = {make<LinkRow>("PASTE FROM CLIPBOARD", 0, IconId::None, !isUsable)},
            .renderer = rendererOf<ListLink>,
            .callback =
                [paste](const std::shared_ptr<LinkRow>& row) {
                    // The answer is checked again here, so paste runs only for the enabled row and
                    // not for a null one.
                    if (row && row->id == 0 && !row->disabled)
                        paste();
                },
        }));
}
