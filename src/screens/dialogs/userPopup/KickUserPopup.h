#pragma once

#include "langs/Lang.h"
#include "screens/dialogs/userPopup/UserPopup.h"

// Sends the member out of the channel; he may come back.
class KickUserPopup : public UserPopup {
protected:
    void preinitialize() override
    {
        messageText = Lang::wantKickUser;
        buttonAcceptText = Lang::textKick;
        buttonRejectText = Lang::textCancel;
        acceptButtonColor = red;
        acceptButtonColor2 = redShadow;
        iconClass = IconId::IconKickPopup;
    }
};
