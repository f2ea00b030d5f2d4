#pragma once

#include "screens/chat/ListScreen.h"

// Where the user chooses what lies behind one chat on this device. Shown with a BackgroundPickerData.
class SelectBackgroundScreen : public ListScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;

protected:
    void fill() override;
    void onItemTap(const std::shared_ptr<Object>& record, int index) override;
};
