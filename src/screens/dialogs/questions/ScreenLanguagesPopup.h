/*
 * Declares the language chooser on top of ConfirmDialogBase; label and selector stay null until
 * createView() has run.
 */
#pragma once

#include "screens/dialogs/newDialogs/ConfirmDialogBase.h"

// Only shared pointers to these are held, so their headers are not needed here.
class MultiSelector;
class Picture;

// The languages in which a question may be answered.
class ScreenLanguagesPopup : public ConfirmDialogBase {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;
    void onOkTap() override;

private:
    std::shared_ptr<Picture> m_label {};
    std::shared_ptr<MultiSelector> m_selector {};
};
