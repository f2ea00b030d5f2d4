#pragma once

#include "screens/dialogs/SearchPickerBase.h"

class TextField;

// Chooses a number from the phone's address book. Opened with PhonePickerData.
class ScreenPhonePicker : public SearchPickerBase {
public:
    ScreenPhonePicker()
        : SearchPickerBase("PhonePicker")
    {
    }

    void initScreen(const std::shared_ptr<ScreenData>& data) override;

protected:
    void createView() override;
    void drawView() override;
    QString title() const override;
    QString searchLabel() const override;
    void search(const QString& text) override;
    void onItemTap(const std::shared_ptr<Object>& row) override;

private:
    std::shared_ptr<TextField> m_nothing {}; // in place of the rows
};
