#pragma once

#include "gui/list/renderers/UserListRenderer.h"

class ChatVO;

// A ChatVO: its title, last message, date, and how many messages are unread.
class ListConversation : public UserListRenderer {
public:
    bool isTransparent() const override { return false; }
    std::vector<ContextAction> getContextActions(const Object& record) const override;

protected:
    void fill(const ListItem& item, int height, int width) override;

private:
    // These give the width that they take at the right end.
    double addTrash(int height, int width);
    double addDate(const ChatVO& chat, int width);
    double addUnread(const ChatVO& chat, int height, int width);
    std::shared_ptr<Node> addMessage(ChatVO& chat, double width);
};
