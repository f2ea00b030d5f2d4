/*
 * Keeps the contacts of the session in a PublishedList, whose hooks ContactsState fills in: one
 * sends the request, others find the lists in the reply, build them into records and release those
 * who wait. New connections, the app's return and new names reach the list once activate or load
 * has subscribed to them. Contacts added by hand go straight into the list, and SinceAsked keeps a
 * reply already under way from dropping them. Whoever shows the list reads it again on
 * S_CONTACTS_UPDATE.
 */
#include "sys/contactsManager/ContactsManager.h"

#include "Config.h"
#include "platform/Application.h"
#include "sys/auth/OfSession.h"
#include "sys/chatManager/SinceAsked.h"
#include "sys/php/PHP.h"
#include "sys/store/PublishedList.h"
#include "sys/store/Store.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/ws/WS.h"
#include "utils/ArrayUtils.h"
#include "utils/Convert.h"
#include "utils/findFirst.h"
#include "vo/users/ChatUserVO.h"
#include "vo/users/ContactVO.h"

#include <QJsonArray>
#include <QJsonObject>
#include <QSet>

#include <algorithm>

namespace {
using Contact = std::shared_ptr<ContactVO>;
using Contacts = ContactsManager::Contacts;

// The order decides between duplicates: build keeps the record from the first list that names a
// user.
constexpr const char* lists[] = {"system", "contacts", "memo"};

struct ContactsState final : PublishedList {
    ContactsState()
        : PublishedList(Store::VAR_CONTACTS, Store::VAR_CONTACTS_HASH)
    {
    }
    void ask(const PHP::Reply& reply, const QString& hash) override;
    QJsonValue listIn(const QJsonValue& data) const override;
    QList<QJsonValue> partsOf(const QJsonValue& data) const override;
    void build(const QJsonValue& data, bool isStored) override;
    void onEnd(End end) override;
    bool hasNews() const override;

    // No value means that there is no list yet, which differs from an empty one.
    std::optional<Contacts> contacts {};
    SinceAsked since {};
    bool isActive = false;
    std::vector<Answer<>> waiting {};
};

constinit OfSession<ContactsState> state;

void ContactsState::ask(const PHP::Reply& reply, const QString& hash)
{
    // Taken before the request goes out, so that build recognises who was added while it ran.
    since = SinceAsked();
    PHP::contacts_get(reply, hash);
}

bool ContactsState::hasNews() const
{
    const Contacts known = contacts.value_or(Contacts());
    return std::ranges::any_of(known, [this](const Contact& each) { return since.hasNews(each->uid()); });
}

QJsonValue ContactsState::listIn(const QJsonValue& data) const
{
    // One present part is enough to make the reply a list; with none it counts as having no list.
    return std::ranges::any_of(partsOf(data), &Convert::isPresent) ? data : QJsonValue();
}

QList<QJsonValue> ContactsState::partsOf(const QJsonValue& data) const
{
    QList<QJsonValue> parts;
    for (const char* list : lists)
        parts += data[QLatin1String(list)];
    return parts;
}

// The own notes, then by name; who has no name comes last.
Contacts sorted(const Contacts& contacts)
{
    Contacts result;
    QList<Contact> named;
    Contacts nameless;
    for (const Contact& contact : contacts) {
        if (contact->isNotebook())
            result.push_back(contact);
        else if (contact->name().isEmpty())
            nameless.push_back(contact);
        else
            named.push_back(contact);
    }
    for (const Contact& contact : ArrayUtils::sortArray(named, &ContactVO::name))
        result.push_back(contact);
    result.insert(result.end(), nameless.begin(), nameless.end());
    return result;
}

void ContactsState::build(const QJsonValue& data, bool)
{
    Contacts built;
    QSet<QString> uids;
    const auto add = [&](const QJsonObject& contact) {
        const QString uid = Convert::toText(contact["uid"]);
        // A record without a uid is dropped, and of several with the same uid the first stays.
        if (uid.isEmpty() || uids.contains(uid))
            return;
        uids.insert(uid);
        built.push_back(make<ContactVO>(contact));
    };
    for (const QJsonValue& part : partsOf(data))
        for (const QJsonValue& contact : Convert::toList(part))
            add(contact.toObject());
    // Comes after the lists, so the bare record is added only when none of them brought the
    // notebook.
    add({{"uid", Config::NOTEBOOK_USER_UID()}});
    // The old ones go last: users who stay must not lose their records.
    const Contacts old = contacts.value_or(Contacts());
    for (const Contact& contact : old) {
        // Who was added meanwhile is not in it yet.
        if (since.isNew(contact->uid()) && !uids.contains(contact->uid()))
            built.push_back(contact);
    }
    contacts = sorted(built);
    // Compares objects, not uids: a record replaced by a new one for the same user is disposed,
    // while one carried over lives on.
    for (const Contact& contact : old)
        if (findByUid(*contacts, contact->uid()) != contact)
            contact->dispose();
    ContactsManager::S_CONTACTS_UPDATE.invoke();
}

void ContactsState::onEnd(End)
{
    // The queue is emptied before the calls, so a callback that calls load again waits for the
    // next end instead of disturbing this loop.
    for (const Answer<>& loaded : std::exchange(waiting, {}))
        loaded();
}

// On his other phone the user may have met somebody.
void onConnected()
{
    if (state().isActive || state().isHeld())
        state().load();
}

void onAppActivated()
{
    // Without a connection nothing is asked here; onConnected follows once there is one.
    if (state().isHeld() && WS::connected())
        state().load();
}

// Who has a new name may stand elsewhere.
void onNames()
{
    if (!state().contacts)
        return;
    Contacts now = sorted(*state().contacts);
    // Compares the record pointers, so only a changed order is told, not a new name that leaves
    // everybody in place.
    if (now == *state().contacts)
        return;
    state().contacts = std::move(now);
    ContactsManager::S_CONTACTS_UPDATE.invoke();
}

void keepFresh()
{
    UsersManager::S_USERS_FULL_DATA.add(&onNames);
    WS::S_CONNECTED.add(&onConnected);
    Application::onActivate().add(&onAppActivated);
}
}

void ContactsManager::activate()
{
    keepFresh();
    state().isActive = true;
    if (!state().isFresh())
        state().load();
}

void ContactsManager::deactivate() { state().isActive = false; }

void ContactsManager::load(const Answer<>& loaded)
{
    keepFresh();
    if (state().isFresh())
        return loaded();
    // Queued before the load starts, so that even an end that comes at once finds it.
    state().waiting.push_back(loaded);
    state().load();
}

// Points into the session's state, so it must not be kept while the list may change.
const Contacts* ContactsManager::getContacts() { return state().contacts ? &*state().contacts : nullptr; }

Contact ContactsManager::getUserByPhone(const QString& phone)
{
    if (!state().contacts)
        return nullptr;
    return findFirst(
        *state().contacts, [&](const Contact& contact) { return Convert::numberText(contact->getPhone()) == phone; });
}

void ContactsManager::addMemoUser(const Contact& contact)
{
    if (!state().contacts)
        state().contacts.emplace();
    // Noted even for somebody already listed, before the check below, so that a running load does
    // not drop him.
    SinceAsked::onJoined(contact->uid());
    if (findByUid(*state().contacts, contact->uid()))
        return;
    // Stands at the end until build or onNames sorts the list again.
    state().contacts->push_back(contact);
    S_CONTACTS_UPDATE.invoke();
}

void ContactsManager::addContactByChatUserVO(const ChatUserVO& member) { addMemoUser(make<ContactVO>(member)); }

std::shared_ptr<CompanyMemberVO> ContactsManager::companyMembers() { return nullptr; }
