#pragma once

#include "screens/dialogs/userPopup/RedBandPopup.h"

class BanDetails;
class UserBanData;

// Tells the user about his own ban in the open channel. Shown with a RecordDialogData that holds the UserBanData.
class BanInfoPopup : public RedBandPopup {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void dispose() override;

protected:
    void layOut() override;

private:
    void addTitle();

    std::shared_ptr<UserBanData> m_ban {};
    std::shared_ptr<BanDetails> m_details {};
};
