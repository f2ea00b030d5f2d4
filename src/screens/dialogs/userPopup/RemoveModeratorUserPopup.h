/*
 * Gives UserPopup its question, captions and icon before the controls are made; the accept button
 * keeps the default green.
 */
#pragma once

#include "langs/Lang.h"
#include "screens/dialogs/userPopup/UserPopup.h"

// Takes the moderator's role away.
class RemoveModeratorUserPopup : public UserPopup {
protected:
    void preinitialize() override
    {
        messageText = Lang::wantRemoveUserModerator;
        buttonAcceptText = Lang::textRemove;
        buttonRejectText = Lang::textCancel;
        iconClass = IconId::IconModeratorPopup;
    }
};
