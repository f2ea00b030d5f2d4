#pragma once

#include "gui/list/renderers/ListChatUsers.h"

// The same with a tick to the left, for choosing several. See MemberRows.cpp.
class ListChatUsersSelect : public ListChatUsers {
protected:
    void fill(const ListItem& item) override;
};
