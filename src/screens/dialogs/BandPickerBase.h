#pragma once

#include "screens/dialogs/ListPickerBase.h"

// The frame of the pickers that fill the dialog area, under a red band.
class BandPickerBase : public ListPickerBase {
protected:
    explicit BandPickerBase(const char* listName);

    void drawView() override;
    virtual QString title() const = 0;
    virtual QRect listArea() const;
};
