#pragma once

#include "gui/list/renderers/UserListRenderer.h"

class ChatVO;

// A ChatVO: its title, last message, date, and how many messages are unread. The list loads "avatarURL".
class ListConversation : public UserListRenderer {
public:
    std::shared_ptr<Node> getView(ListItem& item, int height, int width, bool highlight = false) override;
    bool isTransparent() const override { return false; }
    std::vector<ContextAction> getContextActions(const Object& record) const override;

protected:
    void fill(const ListItem& item, int height, int width) override;
};
