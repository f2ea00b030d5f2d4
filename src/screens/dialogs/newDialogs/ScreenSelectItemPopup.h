/*
 * Declares a picker dialog that puts a single list into the base dialog's scroll panel.
 */
#pragma once

#include "screens/dialogs/newDialogs/DialogBaseScreen.h"

class List;

// Gives the index of the row chosen, or -1. See PickerData.
class ScreenSelectItemPopup : public DialogBaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;
    int getMaxContentHeight() const override;
    void onCloseTap() override;

private:
    void answer(int index);
    void onItemTap(const std::shared_ptr<Object>& row, int index);

    // Made in createView() and used unchecked by the other methods, so createView() has to run
    // before them.
    std::shared_ptr<List> m_list {};
};
