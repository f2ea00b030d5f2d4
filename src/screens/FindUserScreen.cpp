/*
 * Makes the person on the card a contact on the server and an entry in the phone's address book,
 * then tells the outcome below the card. The tap given by actionFor leads either through
 * addToContacts and onAdded or through saveToPhone; both use writeToPhone and hand tellOutcome to
 * raiseCard. The phone reports a refusal apart from the call, through onPhoneError, so
 * m_isPhoneRefused carries it over to tellOutcome.
 */
#include "screens/FindUserScreen.h"

#include "MobileGui.h"
#include "bridges/MorvaneExtension.h"
#include "bridges/MorvaneExtensionAndroid.h"
#include "langs/Lang.h"
#include "screens/phoneSearch/UserSearchResult.h"
#include "sys/contactsManager/ContactsManager.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/errors/ErrorLocalizer.h"
#include "sys/nativeExtensionController/NativeExtensionController.h"
#include "sys/phonebookManager/PhonebookManager.h"
#include "sys/php/PHP.h"
#include "type/Screens.h"
#include "utils/Convert.h"
#include "utils/isolated.h"
#include "vo/users/ContactVO.h"

namespace {
constexpr Rgb refusedColour = 0xCC3300;
constexpr int contactsAllowed = 3;
constexpr double savedDelay = 1; // before the card makes room for the outcome

// Whom this run has written into the phone's address book, which is read anew later only.
QStringList& savedUids()
{
    // Made once and not deleted, so the list outlasts the screen and a later one still knows who
    // was saved.
    static auto* uids = new QStringList;
    return *uids;
}

bool isInPhone(const QString& uid) { return savedUids().contains(uid) || PhonebookManager::getUserModelByUserUID(uid); }

bool hasAddressBook() { return MobileGui::mte || MobileGui::androidExtension; }

struct AddressBookName {
    QString first {};
    QString second {};
};

// Only a name of exactly two parts is divided: "Anna Berg" gives Anna and Berg, while "Anna Maria
// Berg" goes whole into the first field.
AddressBookName splitName(const QString& name)
{
    if (name.isEmpty())
        return {Lang::noName, ""};
    const QStringList words = name.split(QLatin1Char(' '));
    return words.size() == 2 ? AddressBookName {words[0], words[1]} : AddressBookName {name, ""};
}
}

FindUserScreen::FindUserScreen()
    : PhoneSearchScreen(Screens::FindUserScreen, Lang::addNewContact)
{
}

void FindUserScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PhoneSearchScreen::initScreen(data);
    hear<NativeExtensionController::S_NATIVE_ERROR>(bind<&FindUserScreen::onPhoneError>(this));
}

PhoneSearchScreen::Action FindUserScreen::actionFor(State state)
{
    if (state == State::Found)
        return {Lang::addToContacts, bind<&FindUserScreen::addToContacts>(this)};
    if (hasAddressBook() && !isInPhone(card()->getData()->uid()))
        return {Lang::saveToPhone, bind<&FindUserScreen::saveToPhone>(this)};
    return {};
}

// --- The contacts on the server ---

void FindUserScreen::addToContacts()
{
    // Stays off until the answer, so that a second tap cannot send the request again; onAdded
    // turns it on again after an error.
    setActionEnabled(false);
    const auto contact = card()->getData();
    PHP::addUserToMemo([self = shared(this), contact](const PHPRespond& respond) { self->onAdded(contact, respond); },
        contact->uid(), card()->shownName());
}

void FindUserScreen::onAdded(const std::shared_ptr<ContactVO>& contact, const PHPRespond& respond)
{
    // By the time of the answer the card may show somebody else or the screen may be gone. The
    // contact is still recorded then, but nothing on the screen is touched.
    const bool isOnShow = !_isDisposed && card()->getData() && card()->getData()->uid() == contact->uid();
    if (!respond.error)
        ContactsManager::addMemoUser(make<ContactVO>(QJsonObject {{"uid", contact->uid()}}));
    if (!isOnShow)
        return;
    if (respond.error) {
        setActionEnabled(true);
        alertWhenFree({
            .title = Lang::textWarning,
            .text = respond.isUnreachable() ? Lang::alertProvideInternetConnection
                                            : ErrorLocalizer::withCode(respond.errorMsg),
        });
        return;
    }
    setState(State::AddedToContacts);
    if (hasAddressBook())
        writeToPhone();
    raiseCard(0, bind<&FindUserScreen::tellOutcome>(this));
}

// --- The phone's address book ---

void FindUserScreen::saveToPhone()
{
    if (!writeToPhone()) {
        PhonebookManager::openRequestContactsAcsessDialog();
        return;
    }
    setState(State::AddedToPhone);
    raiseCard(savedDelay, bind<&FindUserScreen::tellOutcome>(this));
}

// Needs a card with data and one of the two extensions; its callers see to the latter through
// hasAddressBook().
bool FindUserScreen::writeToPhone()
{
    m_isPhoneRefused = false;
    const ContactVO& contact = *card()->getData();
    const AddressBookName name = splitName(card()->shownName());
    const QString phone = '+' + Convert::numberText(contact.getPhone());
    if (!MobileGui::androidExtension && int(MobileGui::mte->contactAccessStatus()) != contactsAllowed)
        return false;
    // Noted before the phone is asked, so that onPhoneError can take the uid off again even if the
    // refusal comes during the call.
    savedUids() += contact.uid();
    if (MobileGui::androidExtension)
        MobileGui::androidExtension->addContact(name.first, name.second, phone, contact.avatarURL());
    else
        MobileGui::mte->addContact(name.first, phone, name.second, contact.avatarURL());
    return true;
}

void FindUserScreen::onPhoneError(const QString& error)
{
    if (error != QLatin1String(NativeExtensionController::NATIVE_ERROR_NEED_CONTACTS_PERMISSION))
        return;
    m_isPhoneRefused = true;
    if (const auto& contact = card()->getData())
        savedUids().removeAll(contact->uid());
}

void FindUserScreen::tellOutcome()
{
    if (_isDisposed)
        return;
    // Asked first, because the state already says added or saved when the refusal arrives.
    if (m_isPhoneRefused)
        showMessageBelowCard(Lang::needContactsPermissionToAddContact, refusedColour);
    else if (state() == State::AddedToContacts)
        showMessageBelowCard(isolated(card()->shownName()) + ' ' + Lang::contactWasAdded);
    else if (state() == State::AddedToPhone)
        showMessageBelowCard(Lang::savedToPhone);
}
