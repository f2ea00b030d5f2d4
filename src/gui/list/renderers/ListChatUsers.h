#pragma once

#include "gui/list/renderers/UserListRenderer.h"

class ChatUserlistModel;

// A member of a chat or somebody who may become one, as a ChatUserlistModel; or a SectionTitle. See MemberRows.cpp.
class ListChatUsers : public UserListRenderer {
public:
    int getHeight(ListItem& item, int width) override;
    std::vector<ContextAction> getContextActions(const Object& record) const override;

protected:
    void fill(const ListItem& item) override;
    void addMember(const ChatUserlistModel& member, Person person);
};
