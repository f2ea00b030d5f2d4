/*
 * Lists the phonebook's contacts for ticking and hands the chosen uids either to AddToChat or to a
 * new chat screen. The ticks live in the rows themselves, so each fill() reads them from the old
 * rows before it replaces these. The list is filled at once from what is known and again whenever
 * the phonebook reports. A picture for an empty phonebook depends on both the contacts and the
 * size, so it is checked after filling and after drawing.
 */
#include "screens/chat/SelectContactsScreen.h"

#include "MobileGui.h"
#include "gui/list/ListUpdater.h"
#include "gui/list/renderers/ListChatUsersSelect.h"
#include "gui/topBar/TopBarScreen.h"
#include "langs/Lang.h"
#include "screens/chat/AddToChat.h"
#include "screens/innerScreens/EmptyClip.h"
#include "sys/phonebookManager/PhonebookManager.h"
#include "vo/ChatVO.h"
#include "vo/screen/ChatPickerData.h"
#include "vo/users/ChatUserlistModel.h"

void SelectContactsScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    ListScreen::initScreen(data);
    _params.title = QStringLiteral("Select contacts screen");
    const auto titled = dataAs<TitledScreenData>();
    topBar()->setData(titled && !titled->title.isEmpty() ? titled->title : QString(Lang::selectUsers));
    if (const auto ofChat = dataAs<ChatPickerData>()) {
        m_chat = ofChat->chat;
        dependOn(m_chat);
    }
    addOkButton(bind<&SelectContactsScreen::finish>(this));
    // Must exist before fill(), which ends in showIfNobody() and uses it without a check.
    m_nobody = make<EmptyClip>(Lang::textContactsNull, IconId::ContactsIllustration);
    // So that it slides in with what is known already.
    fill();
    hear<PhonebookManager::S_PHONES>(bind<&ListUpdater::refill>(updater()));
    PhonebookManager::getPhones();
}

void SelectContactsScreen::drawView()
{
    ListScreen::drawView();
    showIfNobody();
}

void SelectContactsScreen::fill()
{
    // updateData() below replaces the rows, so the ticks are saved by uid first and set again on
    // the new rows.
    const QStringList chosenBefore = chosen();
    List::Rows rows;
    m_hasContacts = false;
    for (const auto& record : PhonebookManager::getTandemContacts(true)) {
        const auto person = std::dynamic_pointer_cast<UserView>(record);
        // Asked without a chat, so people who are already in it count as well. If both of two
        // contacts are members, the list is empty but m_hasContacts is true, and the picture for
        // no contacts stays away.
        m_hasContacts = m_hasContacts || (person && AddToChat::rowOf(person->userVO(), nullptr));
        const auto row = person ? AddToChat::rowOf(person->userVO(), m_chat.get()) : nullptr;
        if (!row)
            continue;
        if (chosenBefore.contains(row->contact->uid()))
            row->status = UserStatusType::SELECTED;
        rows.push_back(row);
    }
    list()->updateData(rows, rendererOf<ListChatUsersSelect>, {"avatarURL"});
    // An empty list means waiting only until the phonebook is ready; after that it is a final
    // result.
    setIsWaiting(rows.empty() && !PhonebookManager::isReady());
    showIfNobody();
}

void SelectContactsScreen::showIfNobody()
{
    // Before the phonebook is ready nobody can tell that it is empty, and with a width of 0 there
    // is no size to give the picture yet; drawView() checks again later.
    if (m_hasContacts || !PhonebookManager::isReady() || _width == 0)
        return m_nobody->hide();
    m_nobody->setY(list()->view()->y());
    m_nobody->setSize(_width, list()->height());
    _view->addChild(m_nobody);
}

void SelectContactsScreen::onItemTap(const std::shared_ptr<Object>& record, int index)
{
    const auto row = std::dynamic_pointer_cast<ChatUserlistModel>(record);
    if (!row)
        return;
    // A row with any status other than SELECTED becomes selected, and the next tap makes it
    // UNSELECTED.
    const bool isChosen = row->status == UserStatusType::SELECTED;
    row->status = isChosen ? UserStatusType::UNSELECTED : UserStatusType::SELECTED;
    list()->updateItemByIndex(index);
}

// Reads the list's current rows, so the uids come in the order shown, and someone whose row has
// gone is no longer chosen.
QStringList SelectContactsScreen::chosen() const
{
    QStringList uids;
    for (const auto& record : list()->data()) {
        const auto row = std::dynamic_pointer_cast<ChatUserlistModel>(record);
        if (row && row->status == UserStatusType::SELECTED)
            uids += row->contact->uid();
    }
    return uids;
}

void SelectContactsScreen::finish()
{
    // With nobody ticked the button does nothing and the screen stays unlocked.
    const QStringList uids = chosen();
    if (uids.isEmpty())
        return;
    setIsLocked(true);
    // Without a chat to add to, the uids go to the chat screen, which is shown for these users.
    if (m_chat) {
        m_addition = make<AddToChat>(_data, bind<&SelectContactsScreen::onBack>(this));
        return m_addition->add(m_chat->uid(), uids);
    }
    const auto chat = make<ChatScreenData>();
    chat->type = ChatScreenType::User;
    chat->usersUIDs = uids;
    MobileGui::showChatScreen(chat);
}

void SelectContactsScreen::dispose()
{
    if (_isDisposing)
        return;
    // Drops an addition that may still be running before the base disposes the screen.
    m_addition = nullptr;
    ListScreen::dispose();
}
