#pragma once

#include "data/UserBanData.h"
#include "platform/Callback.h"
#include "vo/screen/ScreenData.h"
#include "vo/users/UserUse.h"

// With which a UserPopup opens, and what it gives back. In `additionalData` the unban popup finds the member's
// UserBanData.
class UserPopupData : public ScreenData {
public:
    static constexpr const char* SERVICE_LAYER = "serviceLayer";

    std::shared_ptr<UserVO> data {}; // the member acted on
    bool isSecret = false; // he shows neither name nor picture
    // UserPopup::RESPONSE_ACCEPT or RESPONSE_REJECT; not called when the popup is closed. Takes what it needs from the
    // record while it runs.
    Answer<QString, std::shared_ptr<UserPopupData>> callback {};
    std::shared_ptr<UserBanData> resultData {}; // the ban popup fills it
    QString screenLayer {}; // null = the dialogs'

    void dispose()
    {
        data = nullptr;
        callback = {};
    }
    QString describe() const override { return {}; }
};
