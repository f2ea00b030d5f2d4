#pragma once

#include "screens/dialogs/userPopup/RedBandPopup.h"

class BanDetails;

// Tells the user about his own ban in the open channel. Shown with a RecordDialogData that holds the UserBanData.
class BanInfoPopup : public RedBandPopup {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void dispose() override;

private:
    void addTitle();

    std::shared_ptr<BanDetails> m_details {};
};
