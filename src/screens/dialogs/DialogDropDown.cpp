/*
 * Fills the band picker from a PickerData and hands the tapped row to its onPicked through
 * reportAndClose.
 */
#include "screens/dialogs/DialogDropDown.h"

#include "gui/list/List.h"
#include "gui/list/renderers/ListDropdown.h"
#include "screens/dialogs/reportAndClose.h"
#include "sys/dialogManager/PickerData.h"

void DialogDropDown::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BandPickerBase::initScreen(data);
    const auto picker = dataAs<PickerData>();
    // With no such data the list gets no rows, and title() answers with an empty string.
    if (!picker)
        return;
    // A picker that names no renderer of its own gets the plain dropdown row.
    const RendererClass renderer = picker->renderer ? picker->renderer : rendererOf<ListDropdown>;
    list->setData(picker->rows, renderer, picker->fieldLinkNames);
}

QString DialogDropDown::title() const
{
    const auto picker = dataAs<PickerData>();
    return picker ? picker->title : QString();
}

void DialogDropDown::onItemTap(const std::shared_ptr<Object>& row)
{
    reportAndClose(*this, [&] {
        if (const auto picker = dataAs<PickerData>())
            picker->onPicked(row);
    });
}
