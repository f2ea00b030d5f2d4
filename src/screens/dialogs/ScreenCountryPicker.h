/*
 * Plugs the countries into the search dialog of SearchPickerBase: the overrides supply the rows,
 * the labels, and what a search and a tap on a row do.
 */
#pragma once

#include "screens/dialogs/SearchPickerBase.h"

// Chooses a country for a phone number. Opened with CountryPickerData.
class ScreenCountryPicker : public SearchPickerBase {
public:
    ScreenCountryPicker()
        : SearchPickerBase("CountryPicker")
    {
    }

    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;

protected:
    QString title() const override;
    QString searchLabel() const override;
    void search(const QString& text) override;
    void onItemTap(const std::shared_ptr<Object>& row) override;
};
