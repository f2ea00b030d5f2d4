#include "Config.h"
#include "data/SectionTitle.h"
#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/contactsManager/ContactsManager.h"
#include "sys/phonebookManager/PhonebookManager.h"
#include "utils/placeOf.h"
#include "vo/company/EntryPointVO.h"
#include "vo/users/ContactSearchVO.h"
#include "vo/users/ContactVO.h"
#include "vo/users/PhonebookUserVO.h"

#include <QSet>

#include <algorithm>

namespace {
using Rows = PhonebookManager::Rows;

void addSection(Rows& rows, const QString& title, const Rows& section)
{
    if (section.empty())
        return;
    rows.push_back(make<SectionTitle>(title));
    rows.insert(rows.end(), section.begin(), section.end());
}

Rows entries(bool usersOfTheApp)
{
    Rows rows = PhonebookManager::getMyPhones();
    std::erase_if(rows, [=](const auto& entry) {
        return std::static_pointer_cast<PhonebookUserVO>(entry)->uid().isEmpty() == usersOfTheApp;
    });
    return rows;
}

// Who is in the address book too shows under the name that he has there.
Rows contactsOnly()
{
    QSet<QString> known;
    for (const auto& entry : entries(true))
        known.insert(std::static_pointer_cast<PhonebookUserVO>(entry)->uid());
    Rows rows;
    if (const auto* contacts = ContactsManager::getContacts())
        std::copy_if(contacts->begin(), contacts->end(), std::back_inserter(rows),
            [&](const auto& contact) { return contact->isNotebook() || !known.contains(contact->uid()); });
    return rows;
}

bool holds(const UserView& person, const QString& text, const QString& field)
{
    const QString value = field == "phone" ? person.userVO() ? person.userVO()->phone() : QString() : person.name();
    return placeOf(text, value) >= 0;
}

Rows hits(const Rows& rows, const QString& text, const QStringList& fields)
{
    Rows found;
    for (const auto& row : rows) {
        const auto person = std::dynamic_pointer_cast<UserView>(row);
        const auto isHit = [&](const QString& field) { return holds(*person, text, field); };
        if (person && std::any_of(fields.begin(), fields.end(), isHit))
            found.push_back(make<ContactSearchVO>(text, person));
    }
    return found;
}
}

Rows PhonebookManager::getEntrypointsContacts()
{
    const auto& points = Auth::getPhases();
    if (!points.empty())
        return {points.begin(), points.end()};
    const auto support = make<EntryPointVO>();
    support->id = Config::EP_MAIN;
    support->title = Lang::textSupport;
    return {support};
}

Rows PhonebookManager::getTandemContacts(bool onlyContacts)
{
    const Rows friends = contactsOnly();
    const Rows users = entries(true);
    Rows rows;
    if (onlyContacts) {
        rows = friends;
        rows.insert(rows.end(), users.begin(), users.end());
        return rows;
    }
    addSection(rows, Lang::textHelp, getEntrypointsContacts());
    addSection(rows, Lang::textFriends, friends);
    addSection(rows, Lang::textTandem, users);
    return rows;
}

Rows PhonebookManager::getAllPhones()
{
    Rows rows = getTandemContacts();
    addSection(rows, Lang::textOther, entries(false));
    return rows;
}

Rows PhonebookManager::filterByName(const Rows& rows, const QString& text, const QString& label)
{
    Rows found;
    addSection(found, label, hits(rows, text, {"name"}));
    return found;
}

Rows PhonebookManager::filterBy(const Rows& rows, const QString& text, const QStringList& fields)
{
    return text.isEmpty() ? rows : hits(rows, text, fields);
}
