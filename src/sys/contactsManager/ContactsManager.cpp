#include "sys/contactsManager/ContactsManager.h"

#include "Config.h"
#include "sys/auth/Auth.h"
#include "sys/auth/inThisSession.h"
#include "sys/php/PHP.h"
#include "sys/store/PublishedList.h"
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

constexpr const char* lists[] = {"system", "contacts", "memo"};
constexpr PublishedList storedContacts {Store::VAR_CONTACTS, Store::VAR_CONTACTS_HASH};

struct State {
    std::optional<Contacts> contacts {};
    QString hash {}; // of the stored list
    bool isActive = false;
    bool isLoading = false;
    bool isFresh = false; // the server has answered since the last connection
    std::vector<Answer<>> waiting {};
};

State& state()
{
    static auto& state = *new State;
    return state;
}

bool hasList(const QJsonValue& data)
{
    return std::any_of(
        std::begin(lists), std::end(lists), [&](const char* list) { return data[QLatin1String(list)].isArray(); });
}

bool isSound(const QJsonValue& data)
{
    return std::all_of(std::begin(lists), std::end(lists),
        [&](const char* list) { return PublishedList::isSound(data[QLatin1String(list)].toArray()); });
}

// The own notes, then by name; who has no name comes last.
Contacts sorted(const Contacts& contacts)
{
    Contacts result;
    QList<Contact> named;
    Contacts nameless;
    for (const Contact& contact : contacts) {
        if (contact->uid() == Config::NOTEBOOK_USER_UID())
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

void build(const QJsonValue& data)
{
    Contacts contacts;
    QSet<QString> uids;
    const auto add = [&](const QJsonObject& contact) {
        const QString uid = Convert::toText(contact["uid"]);
        if (uid.isEmpty() || uids.contains(uid))
            return;
        uids.insert(uid);
        contacts.push_back(make<ContactVO>(contact));
    };
    for (const char* list : lists) {
        const QJsonArray people = data[QLatin1String(list)].toArray();
        for (const QJsonValue& contact : people)
            add(contact.toObject());
    }
    add({{"uid", Config::NOTEBOOK_USER_UID()}});
    // The old ones go last: users who stay must not lose their records.
    const auto old = std::exchange(state().contacts, sorted(contacts));
    for (const Contact& contact : old.value_or(Contacts()))
        contact->dispose();
    ContactsManager::S_CONTACTS_UPDATE.invoke();
}

void onReply(const PHPRespond& respond)
{
    state().isLoading = false;
    if (!respond.error) {
        state().isFresh = true;
        if (hasList(respond.data)) {
            state().hash = isSound(respond.data) ? Convert::toText(respond.data["hash"]) : QString();
            storedContacts.save(respond.data, state().hash);
            build(respond.data);
        }
    }
    for (const Answer<>& loaded : std::exchange(state().waiting, {}))
        loaded();
}

void askServer() { PHP::contacts_get(inThisSession(&onReply), state().contacts ? state().hash : QString()); }

void onStored(const QJsonValue& stored, const QString& hash)
{
    if (hasList(stored) && !state().contacts) {
        state().hash = hash;
        build(stored);
    }
    askServer();
}

void load()
{
    if (state().isLoading)
        return;
    state().isLoading = true;
    if (state().contacts)
        askServer();
    else
        storedContacts.load(&onStored);
}

void onConnected()
{
    state().isFresh = false;
    if (state().isActive)
        load();
}

void endSession()
{
    const State ended = std::exchange(state(), State {.isActive = state().isActive});
    for (const Contact& contact : ended.contacts.value_or(Contacts()))
        contact->dispose();
}

void listen()
{
    WS::S_CONNECTED.add(&onConnected);
    Auth::S_NEED_AUTHORIZATION.add(&endSession);
}
}

void ContactsManager::activate()
{
    listen();
    state().isActive = true;
    if (!state().isFresh)
        ::load();
}

void ContactsManager::deactivate() { state().isActive = false; }

void ContactsManager::load(const Answer<>& loaded)
{
    listen();
    if (state().isFresh)
        return loaded();
    state().waiting.push_back(loaded);
    ::load();
}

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
    if (findByUid(*state().contacts, contact->uid()))
        return;
    state().contacts->push_back(contact);
    S_CONTACTS_UPDATE.invoke();
}

void ContactsManager::addContactByChatUserVO(const ChatUserVO& member) { addMemoUser(make<ContactVO>(member)); }

std::shared_ptr<CompanyMemberVO> ContactsManager::companyMembers() { return nullptr; }
