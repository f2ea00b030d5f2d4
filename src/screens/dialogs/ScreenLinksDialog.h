/*
 * Puts a list into the popup frame of PopupDialogBase and adds a rotation of its own.
 */
#pragma once

#include "screens/dialogs/PopupDialogBase.h"

class List;

// An action sheet of LinkRows. See PickerData.
class ScreenLinksDialog : public PopupDialogBase {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;
    void onCloseButtonClick() override;

private:
    void turn();
    void onItemTap(const std::shared_ptr<Object>& row);

    std::shared_ptr<List> m_list {};
    // Set in initScreen(). While it is false, drawView() leaves rotation and position alone.
    bool m_turns = false;
};
