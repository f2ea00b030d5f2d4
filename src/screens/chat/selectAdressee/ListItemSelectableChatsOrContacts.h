#pragma once

#include "gui/list/renderers/TextRow.h"

class IContactsChatsSelectionListItem;
class OnlineStatus;

// A chat or a person to send something to, whose devices stand at the right.
class ListItemSelectableChatsOrContacts : public TextRow {
protected:
    void fill(const ListItem& item) override;

private:
    void addAvatar(const ListItem& item, const IContactsChatsSelectionListItem& row);
    double addDevices(const OnlineStatus& status); // gives the room that they take
    void addMark(bool isChosen);
};
