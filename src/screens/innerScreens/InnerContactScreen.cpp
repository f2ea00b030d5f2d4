/*
 * Shows contacts, phone book entries and support entry points under four filters, and doubles as
 * the result list of the search bar. Rows are cached by filter until a people signal clears them.
 * While a search runs, the tabs are hidden and fill goes to fillFound, which joins local matches
 * with the strangers the server found. The server is asked one second after the last key, and its
 * answer counts just as long as the text is still the same. Taps are sorted out by the type of the
 * record.
 */
#include "screens/innerScreens/InnerContactScreen.h"

#include "MobileGui.h"
#include "data/SectionTitle.h"
#include "data/Value.h"
#include "data/screenAction/customActions/AddNewContactAction.h"
#include "gui/components/Preloader.h"
#include "gui/list/renderers/ContactListRenderer.h"
#include "gui/list/renderers/ListPhonesSearch.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "screens/innerScreens/EmptyClip.h"
#include "sys/auth/Auth.h"
#include "sys/contactsManager/ContactsManager.h"
#include "sys/errors/tellFailure.h"
#include "sys/php/PHP.h"
#include "sys/usersManager/UsersManager.h"
#include "type/HitZoneType.h"
#include "type/Screens.h"
#include "utils/Convert.h"
#include "utils/TextUtils.h"
#include "vo/company/EntryPointVO.h"
#include "vo/screen/ChatScreenData.h"
#include "vo/users/ContactSearchVO.h"
#include "vo/users/ContactVO.h"
#include "vo/users/PhonebookUserVO.h"

namespace {
constexpr const char* all = "all";
constexpr const char* users = "tandem";
constexpr const char* phoneBook = "my_phone";
constexpr const char* support = "tabCompany";

const QString friendsTitle = QStringLiteral("Friends");
const QString othersTitle = QStringLiteral("Other");

constexpr int shortestServerSearch = 3;
constexpr double secondsBeforeServerSearch = 1; // after the last key

// A search hit stands for whom it found.
const UserView* userOf(const Object& record)
{
    // Unwraps a search hit to the person inside it. Titles and action rows are no users and give
    // null, which callers must test.
    if (const auto* hit = dynamic_cast<const ContactSearchVO*>(&record))
        return hit->entry().get();
    return dynamic_cast<const UserView*>(&record);
}
}

InnerContactScreen::InnerContactScreen()
    : InnerListScreen(Screens::InnerContactScreen, "Contacts",
        {{all, Lang::textAll}, {users, Lang::textTandem}, {phoneBook, Lang::textPhone}, {support, Lang::textHelp}})
{
}

void InnerContactScreen::createView()
{
    InnerListScreen::createView();
    setEmptyClip(make<EmptyClip>(Lang::textContactsNull, IconId::ContactsIllustration));
    m_addNewContact = make<AddNewContactAction>();
    hearPeople();
}

void InnerContactScreen::drawView()
{
    InnerListScreen::drawView();
    // Centres the preloader in the list's area: with a height of 600 and the list starting at 100,
    // (600 + 100) / 2 = 350.
    if (m_preloader)
        m_preloader->setPosition(_width / 2.0, (_height + list()->view()->y()) / 2);
}

void InnerContactScreen::drawViewLang()
{
    m_rows.clear();
    InnerListScreen::drawViewLang();
}

// --- The list ---

PhonebookManager::Rows& InnerContactScreen::rows(const QString& filter)
{
    // Fills the cache on first use and returns a reference into it. Whoever wants to add rows must
    // work on a copy, or the additions stay in the cache.
    if (!m_rows.contains(filter)) {
        PhonebookManager::Rows& rows = m_rows[filter];
        if (filter == QLatin1String(all))
            rows = PhonebookManager::getAllPhones();
        else if (filter == QLatin1String(users))
            rows = PhonebookManager::getTandemContacts();
        else if (filter == QLatin1String(phoneBook))
            rows = PhonebookManager::getMyPhones();
        else
            rows = PhonebookManager::getEntrypointsContacts();
    }
    return m_rows[filter];
}

void InnerContactScreen::addActionRow(PhonebookManager::Rows& rows) const
{
    // An empty list stays empty; with the action row in it, checkEmpty would not bring up the
    // empty clip.
    if (rows.empty())
        return;
    m_addNewContact->setData(make<TextValue>(Lang::addNewContact));
    rows.insert(rows.begin(), m_addNewContact);
}

void InnerContactScreen::fill()
{
    if (m_searchBar) {
        // An open search without a text has an empty list.
        if (!m_searchText.isEmpty())
            fillFound();
        return;
    }
    // A copy on purpose: addActionRow inserts at the front, and on the cached rows that would add
    // one more action row with each fill.
    auto people = rows(filter());
    if (filter() != QLatin1String(support))
        addActionRow(people);
    show(people, rendererOf<ContactListRenderer>);
}

bool InnerContactScreen::isLoaded() const
{
    // Search and support have nothing to wait for here. Of the rest, the phone book depends on the
    // phones, the other two filters on the contacts.
    if (m_searchBar || filter() == QLatin1String(support))
        return true;
    return filter() == QLatin1String(phoneBook) ? PhonebookManager::isReady()
                                                : ContactsManager::getContacts() != nullptr;
}

PhonebookManager::Rows InnerContactScreen::friends()
{
    // Searches the rows of the "all" filter, whichever tab was open when the search began.
    return PhonebookManager::filterByName(rows(all), m_searchText, friendsTitle);
}

void InnerContactScreen::fillFound()
{
    // Local matches come first, then the strangers, and the action row goes in front of both. The
    // list is updated directly, not through show, so the check for an empty list has to follow
    // here.
    auto found = friends();
    found.insert(found.end(), m_strangers.begin(), m_strangers.end());
    addActionRow(found);
    list()->updateData(found, rendererOf<ListPhonesSearch>);
    checkSearch();
}

// Whoever finds nobody may have many contacts all the same.
void InnerContactScreen::checkSearch()
{
    // checkEmpty brings the waiting state up to date but may also schedule the empty clip; hiding
    // it right after cancels that timer.
    checkEmpty();
    hideEmptyClip();
}

// --- Search ---

void InnerContactScreen::onSearch(const std::shared_ptr<SearchBar>& bar)
{
    // Compares the state before and after the bar's change, which tells the start of a search, a
    // further key and its end apart. A bar that was and stays inactive changes nothing.
    const bool wasSearching = m_searchBar != nullptr;
    const bool searches = bar->mode() == SearchBar::MODE_ACTIVATE;
    if (!wasSearching && !searches)
        return;
    // Saved at the start alone, so that further keys do not overwrite the place to which the list
    // returns when the search ends.
    if (!wasSearching)
        m_placeBeforeSearch = list()->getBoxY();
    m_searchBar = searches ? bar : nullptr;
    m_searchText = searches ? bar->text().trimmed() : QString();
    // Strangers belong to the former text and must not appear under the new one.
    m_strangers.clear();
    tabs()->view()->setVisible(!searches);
    // With the tabs hidden the list moves up to the top, and with them back it moves down, so the
    // layout is done again.
    drawView();

    // Each change drops the request still waiting. Typing "ann" quickly thus asks the server once,
    // a second after the last letter.
    Delayed::cancel(bind<&InnerContactScreen::askServer>(this));
    hidePreloader();
    if (searches && m_searchText.isEmpty()) {
        list()->clear();
        checkSearch();
        return;
    }
    fill();
    list()->setBoxY(searches ? 0 : m_placeBeforeSearch);
    // Who has typed "an " may ask for a short name.
    if (!searches || bar->text().size() < shortestServerSearch)
        return;
    m_preloader = make<Preloader>();
    _view->addChild(m_preloader);
    drawView();
    m_preloader->show();
    Delayed::seconds(secondsBeforeServerSearch, bind<&InnerContactScreen::askServer>(this));
}

void InnerContactScreen::askServer()
{
    // The callback holds a shared pointer, so the screen outlives the request, and a copy of the
    // text, so onFound can tell a late answer from a current one. When the search has ended,
    // m_searchText is empty and the answer is dropped too.
    PHP::search_all(
        [keep = shared(this), text = m_searchText](const PHPRespond& respond) { keep->onFound(text, respond); },
        m_searchText);
}

void InnerContactScreen::onFound(const QString& text, const PHPRespond& respond)
{
    // The answer to an older text has nothing to say to the new one.
    if (_isDisposed || text != m_searchText)
        return;
    hidePreloader();
    if (respond.error)
        return tellFailure(respond);
    // Collects the uids of the local matches, so that someone listed among the friends does not
    // turn up again among the strangers.
    QStringList shown;
    for (const auto& record : friends())
        if (const UserView* user = userOf(*record))
            shown += user->uid();
    m_strangers = {make<SectionTitle>(othersTitle)};
    for (const QJsonValue& value : Convert::toList(respond.data)) {
        QJsonObject user = value.toObject();
        if (shown.contains(Convert::toText(user["uid"])))
            continue;
        user["name"] = TextUtils::checkForNumber(user["name"].toString());
        m_strangers.push_back(make<ContactSearchVO>(text, make<ContactVO>(user)));
    }
    fillWhenStill();
}

void InnerContactScreen::hidePreloader()
{
    // The member is emptied before the preloader is told to hide, so drawView and a later call no
    // longer find it.
    if (m_preloader)
        std::exchange(m_preloader, nullptr)->hide(true);
}

// --- Taps ---

void InnerContactScreen::onItemTap(const std::shared_ptr<Object>& record, int index)
{
    const QString zone = list()->tappedZone(index);
    // The action row is tested first, then support, as neither stands for a person. What remains
    // is unwrapped if it is a search hit, so hits and plain rows share the code below.
    if (const auto action = std::dynamic_pointer_cast<IScreenAction>(record)) {
        action->execute();
        return;
    }
    if (const auto entryPoint = std::dynamic_pointer_cast<EntryPointVO>(record)) {
        MobileGui::showChatScreen(ChatScreenData::ofSupport(entryPoint->id));
        return;
    }
    const auto hit = std::dynamic_pointer_cast<ContactSearchVO>(record);
    const std::shared_ptr<Object> person = hit ? hit->entry() : record;
    if (const auto contact = std::dynamic_pointer_cast<ContactVO>(person)) {
        // A contact that carries its own action runs it in place of opening a profile.
        if (contact->action())
            contact->action()->execute();
        else
            openScreen(Screens::UserProfileScreen, contact);
    } else if (const auto entry = std::dynamic_pointer_cast<PhonebookUserVO>(person)) {
        if (zone == QLatin1String(HitZoneType::INVITE_BUTTON))
            PhonebookManager::invite(entry);
        else
            openScreen(Screens::UserProfileScreen, entry);
    }
}

// --- What the managers tell ---

// As long as the tab lives: an invitation is confirmed in a dialog, and ends when the tab is not active.
void InnerContactScreen::hearPeople()
{
    hear<ContactsManager::S_CONTACTS_UPDATE>(bind<&InnerContactScreen::onPeople>(this));
    hear<UsersManager::S_USERS_FULL_DATA>(bind<&InnerContactScreen::onPeople>(this));
    hear<PhonebookManager::S_USER_INVITED>(bind<&InnerContactScreen::onInvited>(this));
    hear<Auth::AUTH_DATA_UPDATED>(bind<&InnerContactScreen::onPeople>(this)); // the own notes bear his picture
}

void InnerContactScreen::followManagers(bool on)
{
    follow(PhonebookManager::S_PHONES, bind<&InnerContactScreen::onPeople>(this), on);
    follow(SearchBar::S_CHANGED, bind<&InnerContactScreen::onSearch>(this), on);
}

void InnerContactScreen::onPeople()
{
    // The cache is dropped even while the tab is inactive, so the next fill cannot show outdated
    // people.
    m_rows.clear();
    if (_isActivated)
        fillWhenStill();
}

void InnerContactScreen::onInvited(const PhonebookManager::Invitation& invitation)
{
    if (invitation.success)
        list()->refresh();
}

// --- Life ---

void InnerContactScreen::activateScreen()
{
    InnerListScreen::activateScreen();
    if (!_isActivated)
        return;
    followManagers(true);
    ContactsManager::activate();
    PhonebookManager::getPhones();
}

void InnerContactScreen::deactivateScreen()
{
    if (!_isActivated)
        return;
    // Done while SearchBar::S_CHANGED is still followed, so that onSearch can hear of the reset
    // and put back the tabs and the list.
    if (m_searchBar)
        m_searchBar->reset();
    InnerListScreen::deactivateScreen();
    followManagers(false);
    ContactsManager::deactivate();
}

void InnerContactScreen::clearView()
{
    if (m_preloader)
        m_preloader->dispose();
    InnerListScreen::clearView();
}

void InnerContactScreen::dispose()
{
    InnerListScreen::dispose();
    // A search may still be waiting out its second; without this it would ask the server for a
    // disposed screen.
    Delayed::cancel(bind<&InnerContactScreen::askServer>(this));
}
