/*
 * Draws the mixed rows of a contact list: section titles, actions, entry points, people and search
 * hits. fill() unwraps a hit to its entry, contact() turns the record into a Person by its class,
 * and addPerson() draws it. Phonebook entries without a uid also get an invitation pill with its
 * own tap zone.
 */
#include "gui/list/renderers/ContactListRenderer.h"

#include "data/SectionTitle.h"
#include "data/Value.h"
#include "data/screenAction/IScreenAction.h"
#include "gui/button/InviteContactButton.h"
#include "gui/list/ListItem.h"
#include "langs/Lang.h"
#include "type/HitZoneType.h"
#include "vo/company/EntryPointVO.h"
#include "vo/users/ContactSearchVO.h"
#include "vo/users/ContactVO.h"
#include "vo/users/PhonebookUserVO.h"

int ContactListRenderer::getHeight(ListItem& item, int width)
{
    return item.dataAs<SectionTitle>() ? sectionHeight() : UserListRenderer::getHeight(item, width);
}

void ContactListRenderer::fill(const ListItem& item)
{
    if (const auto section = item.dataAs<SectionTitle>())
        return addSectionTitle(section->title);
    const auto hit = item.dataAs<ContactSearchVO>();
    const std::shared_ptr<Object> record = hit ? hit->entry() : item.data();
    if (!record)
        return;
    Person person = contact(*record);
    // contact() gives an empty Person for a class it doesn't know. The name is tested for null, so
    // a person whose name is merely empty still gets a row.
    if (person.name.isNull() && !person.user && person.icon == IconId::None)
        return;
    person.searched = hit ? hit->searchText : QString();
    const auto* entry = dynamic_cast<const PhonebookUserVO*>(record.get());
    // Before addPerson(), because the pill's space has to be kept free of the texts.
    if (entry && entry->uid().isEmpty())
        person.right += addInvitation(*entry);
    addPerson(person);
}

UserListRenderer::Person ContactListRenderer::contact(const Object& record) const
{
    // The order of these casts decides for a record that fits several classes.
    if (const auto* action = dynamic_cast<const IScreenAction*>(&record))
        return {.icon = action->getIconClass().value_or(IconId::AddAvatar), .name = TextValue::of(action->getData())};
    if (const auto* point = dynamic_cast<const EntryPointVO*>(&record))
        return {.icon = point->avatar.isEmpty() ? IconId::SupportAvatar : IconId::None,
            .name = point->title,
            .line = point->description};
    const auto* view = dynamic_cast<const UserView*>(&record);
    if (!view)
        return {};
    const auto* entry = dynamic_cast<const PhonebookUserVO*>(&record);
    const auto* contact = dynamic_cast<const ContactVO*>(&record);
    Person person {.user = view->userVO(), .name = view->name(), .line = view->orbifynName()};
    // Without a uid the phone number takes the place of the second line: "123" becomes "+123".
    if (entry && entry->uid().isEmpty())
        person.line = "+" + entry->phone();
    // The user's own notes
    if (contact && contact->action())
        person.user = nullptr;
    return person;
}

double ContactListRenderer::addInvitation(const PhonebookUserVO& entry)
{
    const bool isInvited = entry.invited();
    const auto pill = InviteContactButton::drawPill(isInvited ? Lang::textInvited : Lang::textInvite, isInvited);
    pill->setPosition(width() - Config::DOUBLE_MARGIN() - pill->width(), int((height() - pill->height()) / 2));
    add(pill);
    const double space = pill->width() + Config::MARGIN();
    // With a width of 400, a double margin of 20, a margin of 10 and a pill of 80, the pill starts
    // at 300. The zone starts at 290 and is 110 wide, so it reaches the row's edge and is easier
    // to hit.
    addZone(HitZoneType::INVITE_BUTTON, width() - Config::DOUBLE_MARGIN() - space, space + Config::DOUBLE_MARGIN());
    return space;
}
