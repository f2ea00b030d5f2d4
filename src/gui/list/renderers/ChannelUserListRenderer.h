#pragma once

#include "gui/list/renderers/UserListRenderer.h"

class ChatUserVO;

// A ChatUserVO among the people of a channel, with the mark of who rules it. See MemberRows.cpp.
class ChannelUserListRenderer : public UserListRenderer {
public:
    int getHeight(ListItem& item, int width) override;
    std::vector<ContextAction> getContextActions(const Object& record) const override;

    // Whoever writes in secret stays so in every list.
    static Person member(const ChatUserVO& user);

protected:
    void fill(const ListItem& item) override;
};
