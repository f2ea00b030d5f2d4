#pragma once

#include "gui/list/renderers/UserListRenderer.h"

class PhonebookUserVO;

// What the list of people mixes: a SectionTitle, an IScreenAction with its icon and caption, a ContactVO, a
// PhonebookUserVO, who can be invited in the zone "ib" until he uses the app, an EntryPointVO, or a ContactSearchVO of
// these.
class ContactListRenderer : public UserListRenderer {
public:
    int getHeight(ListItem& item, int width) override;

protected:
    void fill(const ListItem& item) override;

private:
    Person contact(const Object& record) const;
    double addInvitation(const PhonebookUserVO& entry);
};
