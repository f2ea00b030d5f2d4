/*
 * Sets the wording and icon that UserPopup reads while building its controls, and leaves the
 * accept button's default colours alone.
 */
#pragma once

#include "langs/Lang.h"
#include "screens/dialogs/userPopup/UserPopup.h"

// Makes the member a moderator.
class SetModeratorUserPopup : public UserPopup {
protected:
    void preinitialize() override
    {
        messageText = Lang::wantMakeUserModerator;
        buttonAcceptText = Lang::textModerator;
        buttonRejectText = Lang::textCancel;
        iconClass = IconId::IconModeratorPopup;
    }
};
