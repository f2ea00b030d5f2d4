#pragma once

#include "gui/list/renderers/UserListRenderer.h"

// A ReferralProgramInviteData: who was invited, and whether he has stayed.
class ListReferralInviteRenderer : public UserListRenderer {
protected:
    void fill(const ListItem& item) override;
};
