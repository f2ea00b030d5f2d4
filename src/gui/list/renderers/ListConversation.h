#pragma once

#include "gui/list/renderers/UserListRenderer.h"

class ChatVO;

// A ChatVO: its title, last message, date, and how many messages are unread.
class ListConversation : public UserListRenderer {
public:
    bool isTransparent() const override { return false; }
    std::vector<ContextAction> getContextActions(const Object& record) const override;

protected:
    void fill(const ListItem& item) override;

private:
    // These end at the right, and give the width that they take.
    int addTrash();
    double addDate(const ChatVO& chat, int right);
    double addUnread(const ChatVO& chat, int right);
    std::shared_ptr<Node> addMessage(ChatVO& chat, double width);
};
