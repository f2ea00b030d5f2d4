#pragma once

#include "screens/dialogs/SearchPickerBase.h"

// Chooses a number from the phone's address book. Opened with PhonePickerData.
class ScreenPhonePicker : public SearchPickerBase {
public:
    ScreenPhonePicker()
        : SearchPickerBase("PhonePicker")
    {
    }

    void initScreen(const std::shared_ptr<ScreenData>& data) override;

protected:
    QString title() const override;
    QString searchLabel() const override;
    void search(const QString& text) override;
    void onItemTap(const std::shared_ptr<Object>& row) override;
};
