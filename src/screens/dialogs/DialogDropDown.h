#pragma once

#include "screens/dialogs/BandPickerBase.h"

// The open list of a form's field. See PickerData.
class DialogDropDown : public BandPickerBase {
public:
    DialogDropDown()
        : BandPickerBase("DropDown")
    {
    }

    void initScreen(const std::shared_ptr<ScreenData>& data) override;

protected:
    QString title() const override;
    void onItemTap(const std::shared_ptr<Object>& row) override;
};
