#include "sys/phonebookManager/PhonebookManager.h"

#include "Config.h"
#include "MobileGui.h"
#include "bridges/MorvaneExtension.h"
#include "langs/Lang.h"
#include "platform/AddressBook.h"
#include "platform/Application.h"
#include "sys/applicationError/ApplicationErrors.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/auth/inThisSession.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/contactsManager/ContactsManager.h"
#include "sys/crypter/Crypter.h"
#include "sys/phonebookManager/Invitations.h"
#include "sys/phonebookManager/phoneWithCode.h"
#include "sys/php/PHP.h"
#include "sys/store/PublishedList.h"
#include "sys/store/Store.h"
#include "utils/ArrayUtils.h"
#include "utils/Convert.h"
#include "utils/FrameWork.h"
#include "utils/findFirst.h"
#include "vo/users/ContactVO.h"
#include "vo/users/PhonebookUserVO.h"

#include <QJsonArray>
#include <QJsonObject>
#include <QSet>

#include <algorithm>
#include <cmath>

namespace {
using Entry = PhonebookManager::Entry;
using Rows = PhonebookManager::Rows;
constexpr qsizetype shortestPhone = 7; // that may stand for a longer one
constexpr std::size_t phonesInAFrame = 200;

// The list is of those who use the app.
struct PhonebookState final : PublishedList {
    PhonebookState()
        : PublishedList(Store::VAR_PHONEBOOK_USERS, Store::VAR_PHONEBOOK_USERS_HASH)
    {
    }
    void ask(const PHP::Reply& reply, const QString& hash) override;
    QJsonValue listIn(const QJsonValue& data) const override { return data.isArray() ? data : data["users"]; }
    void build(const QJsonValue& list, bool isStored) override;
    void onEnd(End end) override;
    void showMatches() const;

    std::vector<Entry> entries {};
    QHash<QString, QJsonObject> matches {}; // by phone
    bool isBusy = false;
    bool isReady = false;
    bool bookWasRead = false;
};

constinit OfSession<PhonebookState> state;

Entry findEntry(const std::function<bool(const PhonebookUserVO&)>& fits)
{
    return findFirst(state().entries, [&](const Entry& entry) { return fits(*entry); });
}

// --- The address book ---

QString numeralOf(const QString& phone) { return Crypter::getBaseNumber(Convert::parseNumber(phone)); }

Entry entryOf(const QString& name, const QString& phone)
{
    const auto entry = make<PhonebookUserVO>(QJsonObject {{"name", name}, {"phone", phone}});
    if (Invitations::wasInvited(phone))
        entry->setInvited();
    return entry;
}

void takeEntries(const AddressBook::Entries& book)
{
    QList<Entry> named;
    QList<Entry> nameless;
    QSet<QString> known;
    const QString own = QString::number(Auth::phone());
    for (const auto& [name, phone] : book) {
        if (phone.isEmpty() || phone == own || known.contains(phone + name))
            continue;
        known.insert(phone + name);
        (name.trimmed().isEmpty() ? nameless : named) += entryOf(name.trimmed(), phone);
    }
    std::sort(nameless.begin(), nameless.end(),
        [](const Entry& one, const Entry& other) { return one->phone() < other->phone(); });
    const QList<Entry> all = ArrayUtils::sortArray(named, &PhonebookUserVO::phonebookName) + nameless;
    state().entries.assign(all.begin(), all.end());
}

// --- Who of it uses the app ---

void PhonebookState::ask(const PHP::Reply& reply, const QString& hash)
{
    // The server would take an unread address book for an empty one.
    if (entries.empty())
        return reply({.error = true});
    QJsonArray phones;
    for (const Entry& entry : entries)
        phones += numeralOf(entry->phone());
    PHP::phonebook_sync(reply, phones, hash, Auth::devID());
}

void PhonebookState::build(const QJsonValue& list, bool isStored)
{
    const auto known = std::exchange(matches, {});
    const QJsonArray users = Convert::toList(list);
    for (const QJsonValue& user : users) {
        const QString phone = Convert::numberText(Crypter::getNumberByBase(Convert::toText(user["phone"])));
        if (!matches.contains(phone))
            matches.insert(phone, user.toObject());
    }
    // An entry keeps its match, but the one of the last run may have left, or have another number by now.
    for (Entry& entry : entries)
        if (const QString phone = entry->phone();
            known.contains(phone) && known.value(phone)["uid"] != matches.value(phone)["uid"])
            entry = entryOf(entry->phonebookName(), phone);
    // The server takes seconds for a large book.
    if (isStored)
        showMatches();
}

void PhonebookState::showMatches() const
{
    for (const Entry& entry : entries)
        entry->collectInfo();
    PhonebookManager::S_PHONES.invoke();
}

void PhonebookState::onEnd(End)
{
    isBusy = false;
    isReady = true;
    showMatches();
}

// What each number takes adds up in a large book.
void readPhones(const AddressBook::Entries& written)
{
    const auto book = std::make_shared<AddressBook::Entries>(written);
    const auto readSome = [book, next = std::size_t()]() mutable {
        for (const std::size_t end = std::min(next + phonesInAFrame, book->size()); next < end; ++next)
            (*book)[next].phone = phoneWithCode((*book)[next].phone);
        return next < book->size();
    };
    FrameWork::run(readSome, inThisSession([book] {
        takeEntries(*book);
        state().load();
    }));
}

void readBook()
{
    if (state().bookWasRead || !AddressBook::isAllowed())
        return state().load();
    state().bookWasRead = true;
    AddressBook::read(inThisSession(&readPhones));
}

// --- What happens meanwhile ---

void onContacts()
{
    if (state().isReady)
        PhonebookManager::S_PHONES.invoke();
}

// The owner may have been in the phone's settings.
void onActivated()
{
    if (!state().isReady || state().bookWasRead || !AddressBook::isAllowed())
        return;
    state().isReady = false;
    PhonebookManager::getPhones();
}

bool isStranger(const QString& userUID)
{
    const auto* contacts = ContactsManager::getContacts();
    return contacts && !PhonebookManager::getUserModelByUserUID(userUID) && !findByUid(*contacts, userUID);
}

void onAlertButton(StatusEvent& event)
{
    if (event.code != "alert_didTapAlertButton")
        return;
    MobileGui::mte->onStatus().remove(&onAlertButton);
    if (event.level == "actionMutton")
        MobileGui::mte->openDeviceSettings();
}
}

void PhonebookManager::init()
{
    Auth::S_AUTHORIZED.add(&getPhones);
    ContactsManager::S_CONTACTS_UPDATE.add(&onContacts);
    Application::onActivate().add(&onActivated);
    ChatNeighbours::isStranger = &isStranger;
    Invitations::init();
}

void PhonebookManager::getPhones()
{
    if (state().isReady)
        return S_PHONES.invoke();
    if (std::exchange(state().isBusy, true))
        return;
    ContactsManager::load(&readBook);
}

bool PhonebookManager::isReady() { return state().isReady; }

Rows PhonebookManager::getMyPhones() { return {state().entries.begin(), state().entries.end()}; }

QString PhonebookManager::getUsernameByPhone(const QString& phone)
{
    // Many save numbers without the calling code, and the code of a taxi ends the numbers of strangers.
    Entry found;
    for (const Entry& entry : state().entries) {
        const qsizetype length = entry->phone().size();
        if (length >= shortestPhone && phone.endsWith(entry->phone()) && (!found || length > found->phone().size()))
            found = entry;
    }
    return found ? found->phonebookName() : "";
}

QString PhonebookManager::nameInsteadOfPhone(const QString& name)
{
    if (!name.startsWith(QLatin1String("user")))
        return name;
    const auto digit = std::find_if(name.begin(), name.end(), [](QChar each) { return each >= '0' && each <= '9'; });
    const QString phone = name.mid(digit - name.begin());
    if (phone.isEmpty() || std::isnan(Convert::parseNumber(phone)))
        return name;
    const QString known = getUsernameByPhone(phone);
    return known.isEmpty() ? name : known;
}

Entry PhonebookManager::getUserModelByUserUID(const QString& uid)
{
    return uid.isEmpty() ? nullptr : findEntry([&](const PhonebookUserVO& each) { return each.uid() == uid; });
}

QString PhonebookManager::getUsernameByUserUID(const QString& uid)
{
    const Entry entry = getUserModelByUserUID(uid);
    return entry ? entry->phonebookName() : QString();
}

void PhonebookManager::updatePUVO(PhonebookUserVO& entry)
{
    if (state().matches.contains(entry.phone()))
        entry.addInfo(state().matches.value(entry.phone()));
}

void PhonebookManager::updateUserByPhone(const QString& phone)
{
    if (phone.isEmpty())
        return;
    PHP::getUserByPhone(numeralOf(phone), [phone](const PHPRespond& respond) {
        if (respond.error)
            return ApplicationErrors::add("phone book: " + respond.errorMsg);
        bool isNews = false;
        for (const Entry& entry : state().entries) {
            if (entry->phone() != phone || !entry->uid().isEmpty())
                continue;
            entry->addInfo(respond.data.toObject());
            isNews |= !entry->uid().isEmpty();
        }
        if (isNews)
            S_PHONES.invoke();
    });
}

bool PhonebookManager::isHasPermissionToContacts() { return !AddressBook::isSupported() || AddressBook::isAllowed(); }

void PhonebookManager::openRequestContactsAcsessDialog()
{
    if (!Config::PLATFORM_APPLE() || !MobileGui::mte)
        return;
    MobileGui::mte->onStatus().add(&onAlertButton);
    MobileGui::mte->showAlert("", Lang::acsessToContactsDenied, Lang::textCancel.text().toUpper(), Lang::textOk);
}
