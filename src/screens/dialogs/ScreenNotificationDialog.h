#pragma once

#include "screens/dialogs/ScreenAlertDialog.h"

// Tells that somebody whom the user has invited uses the app now. Opened with his name as the title.
class ScreenNotificationDialog : public ScreenAlertDialog {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
};
