#pragma once

#include "gui/list/renderers/UserListRenderer.h"

// What the list of people mixes: a SectionTitle, an IScreenAction with its icon and caption, a ContactVO, a
// PhonebookUserVO, who can be invited in the zone "ib" until he uses the app, an EntryPointVO, or a ContactSearchVO of
// these.
class ContactListRenderer : public UserListRenderer {
public:
    int getHeight(ListItem& item, int width) override;

protected:
    void fill(const ListItem& item, int height, int width) override;
    std::optional<Person> personOf(const ListItem& item) const override;
    void decorate(const ListItem& item, int height, int width) override;
};
