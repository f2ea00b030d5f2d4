#pragma once

#include "gui/list/renderers/TextRow.h"

class IContactsChatsSelectionListItem;

// A chat or a person to send something to, whose devices stand at the right.
class ListItemSelectableChatsOrContacts : public TextRow {
protected:
    void fill(const ListItem& item) override;

private:
    void addAvatar(const ListItem& item, const IContactsChatsSelectionListItem& row);
    void addMark(bool isChosen);
};
