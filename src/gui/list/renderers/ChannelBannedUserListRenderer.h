#pragma once

#include "gui/list/renderers/ChannelUserListRenderer.h"

// A ChatUserVO with `banData`: until when he is banned from the channel. See MemberRows.cpp.
class ChannelBannedUserListRenderer : public ChannelUserListRenderer {
public:
    std::vector<ContextAction> getContextActions(const Object& record) const override;

protected:
    void fill(const ListItem& item) override;
};
