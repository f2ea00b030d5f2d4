#pragma once

#include "platform/Object.h"

#include <QString>

class OnlineStatus;

// A row of the addressee picker: a chat or a person, and whether it is chosen.
class IContactsChatsSelectionListItem : public Object {
public:
    enum Status { Blocked, Normal, NotChosen, Chosen };
    Status status = NotChosen;
    bool isListSelectable = false; // shows a mark for the choice
    QString statusText {}; // in place of "Online" and "Offline"

    virtual QString uid() const = 0; // of the chat or user
    virtual QString avatarURL() const = 0;
    virtual QString title() const = 0;
    // Whose presence the row shows; null for none.
    virtual std::shared_ptr<OnlineStatus> onlineStatus() const { return nullptr; }
};
