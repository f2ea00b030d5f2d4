#pragma once

#include "screens/dialogs/BandPickerBase.h"

class Input;

// A picker with a field to search in.
class SearchPickerBase : public BandPickerBase {
public:
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    using BandPickerBase::BandPickerBase;

    void createView() override;
    void drawView() override;
    QRect listArea() const override;
    virtual QString searchLabel() const = 0;
    // The text as it is shown, in lower case.
    virtual void search(const QString& text) = 0;

private:
    void onSearchChanged();

    std::shared_ptr<Input> m_search {};
};
