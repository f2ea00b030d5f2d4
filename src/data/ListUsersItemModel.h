/*
 * Presents a user as a row of a selection list, passing the row's questions on to his view.
 */
#pragma once

#include "data/IContactsChatsSelectionListItem.h"
#include "vo/users/UserView.h"

// A contact or an entry of the phone book.
class ListUsersItemModel : public IContactsChatsSelectionListItem {
public:
    // The person must not be null: uid(), avatarURL() and title() use him unchecked.
    explicit ListUsersItemModel(std::shared_ptr<UserView> person)
        : contact(std::move(person))
    {
    }
    const std::shared_ptr<UserView> contact;

    QString uid() const override { return contact->uid(); }
    QString avatarURL() const override { return contact->avatarURL(); }
    QString title() const override { return contact->name(); }
    std::shared_ptr<OnlineStatus> onlineStatus() const override;
};
