/*
 * Shows chats and contacts as two filterable lists and hands the chosen uids to the callback of
 * the order that the screen was opened with. The choice lives in the status of the rows
 * themselves; fill() rebuilds the rows whenever chats or phones arrive and carries the choice over
 * by uid. The screen answers once: finish() calls the callback, onBack() leaves without it, and
 * m_hasAnswered keeps either from following the other.
 */
#include "screens/chat/selectAdressee/SelectAdresseeScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/ListChatsItemModel.h"
#include "data/ListUsersItemModel.h"
#include "gui/list/ListUpdater.h"
#include "gui/tabs/FilterTabs.h"
#include "gui/topBar/TopBarScreen.h"
#include "langs/Lang.h"
#include "screens/chat/selectAdressee/ListItemSelectableChatsOrContacts.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/chatManager/ForwardingManager.h"
#include "sys/phonebookManager/PhonebookManager.h"
#include "type/Screens.h"
#include "vo/screen/ChatScreenData.h"

namespace {
constexpr const char* chatsTab = "selectChat";
constexpr const char* contactsTab = "selectContacts";

using Order = SelectAresseeScreenDataVO;
using Item = IContactsChatsSelectionListItem;

// The order keeps its default of a single addressee, so the first tap answers. A tapped chat gives
// its uid and no users; a tapped contact gives an empty chatUID, from value(0) of an empty list,
// and one user.
void chooseForForwarding(const ChatNeighbours::OnChosen& chosen)
{
    const auto order = make<Order>();
    order->title = Lang::forwardMessageScreenTitle;
    // The callback is captured by copy because it runs long after this function has returned.
    order->callback = [chosen](const SelectAdresseeResultVO& result) {
        chosen({.chatUID = result.selectedChatIDs.value(0), .userUIDs = result.selectedUserIDs});
    };
    if (const auto chat = ChatManager::getCurrentChat()) {
        const auto back = make<ChatScreenData>();
        back->chatUID = chat->uid();
        order->backScreen = &Screens::ChatScreen;
        order->backScreenData = back;
    }
    MobileGui::changeMainScreen(Screens::SelectAdresseeScreen, order);
}

// Rows with an empty uid are left out, as nobody could be addressed by it.
template <class Rows> QStringList chosenOf(const Rows& rows)
{
    QStringList uids;
    for (const auto& row : rows)
        if (row->status == Item::Chosen && !row->uid().isEmpty())
            uids += row->uid();
    return uids;
}

// Marks rows but never unmarks any. Uids that no longer have a row are passed over, so their
// choice is lost.
template <class Rows> void choose(const Rows& rows, const QStringList& uids)
{
    for (const auto& row : rows)
        if (uids.contains(row->uid()))
            row->status = Item::Chosen;
}
}

void SelectAdresseeScreen::init() { ChatNeighbours::chooseAddressee = &chooseForForwarding; }

// --- View ---

void SelectAdresseeScreen::createView()
{
    ListScreen::createView();
    m_tabs = make<FilterTabs>();
    m_tabs->add(Lang::textChats, chatsTab, true, FilterTabs::LEFT);
    m_tabs->add(Lang::textContacts, contactsTab, false, FilterTabs::RIGHT);
    _view->addChild(m_tabs->view());
}

void SelectAdresseeScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    ListScreen::initScreen(data);
    // Data that is missing or of another kind gives way to a default order, since the code below
    // and the other methods use order() without asking whether there is one.
    if (!order())
        _data = make<Order>();
    _params.title = QStringLiteral("Select adressee screen");
    topBar()->setData(order()->title.isEmpty() ? QString(Lang::selectUsers) : order()->title);
    m_tabs->view()->setVisible(order()->selectAdresseeType == Order::Type::Both);
    // An order for both kinds begins with the chats.
    m_filter = order()->selectAdresseeType == Order::Type::Contacts ? contactsTab : chatsTab;
    if (!order()->isSelectSingleAdressee)
        addOkButton(bind<&SelectAdresseeScreen::finish>(this));
    // So that it slides in with what is known already.
    fill();
    // Listening begins before the requests below, so that an answer that comes within the call is
    // not missed.
    hear<PhonebookManager::S_PHONES>(bind<&ListUpdater::refill>(updater()));
    hear<ChatManager::S_LATEST>(bind<&ListUpdater::refill>(updater()));
    if (order()->selectAdresseeType != Order::Type::Chats)
        PhonebookManager::getPhones();
    if (order()->selectAdresseeType != Order::Type::Contacts)
        ChatManager::getChats();
}

// The list begins one bar lower only while the tabs are visible. drawView() puts the tabs at the
// base class's top, which is the gap that this leaves.
int SelectAdresseeScreen::listTop() const
{
    return ListScreen::listTop() + (m_tabs->view()->visible() ? Config::TOP_BAR_HEIGHT() : 0);
}

void SelectAdresseeScreen::drawView()
{
    ListScreen::drawView();
    m_tabs->view()->setY(ListScreen::listTop());
    m_tabs->setWidthAndHeight(_width, Config::TOP_BAR_HEIGHT());
}

// --- Rows ---

const SelectAdresseeScreen::Rows& SelectAdresseeScreen::rows() const
{
    return m_filter == contactsTab ? m_contacts : m_chats;
}

void SelectAdresseeScreen::fill()
{
    // Has to be read before the lists are cleared, because the old rows are the only place that
    // holds the choice. If contact u1 is chosen, people is {u1}, the new rows are made, and
    // choose() marks u1 again if it is still among them.
    const QStringList people = chosenOf(m_contacts);
    const QStringList chats = chosenOf(m_chats);
    if (order()->selectAdresseeType != Order::Type::Chats) {
        m_contacts.clear();
        for (const auto& record : PhonebookManager::getTandemContacts()) {
            // Records that are not a UserView are skipped, and so are the people whom the order
            // ignores.
            const auto person = std::dynamic_pointer_cast<UserView>(record);
            if (person && !order()->ignoringUserIDs.contains(person->uid()))
                m_contacts.push_back(make<ListUsersItemModel>(person));
        }
    }
    if (order()->selectAdresseeType != Order::Type::Contacts) {
        m_chats.clear();
        for (const auto& chat : ChatManager::allChats())
            if (!order()->ignoringChatIDs.contains(chat->uid()))
                m_chats.push_back(make<ListChatsItemModel>(chat));
    }
    choose(m_contacts, people);
    choose(m_chats, chats);
    list()->updateData(rows(), rendererOf<ListItemSelectableChatsOrContacts>, {"avatarURL"});
}

// Only the list on show changes. The rows of the other tab keep their status, so finish() gathers
// the choices of both tabs.
void SelectAdresseeScreen::onFilter(const QString& id)
{
    m_filter = id;
    list()->setData(rows(), rendererOf<ListItemSelectableChatsOrContacts>, {"avatarURL"});
}

// --- The choice ---

void SelectAdresseeScreen::onItemTap(const std::shared_ptr<Object>& record, int index)
{
    const auto row = std::dynamic_pointer_cast<Item>(record);
    // Once the screen has answered, a further tap must not change or send anything.
    if (!row || m_hasAnswered)
        return;
    row->status = row->status == Item::Chosen ? Item::NotChosen : Item::Chosen;
    // With a single addressee the tap is the whole answer, and there is no OK button to wait for.
    if (order()->isSelectSingleAdressee)
        finish();
    else
        list()->updateItemByIndex(index);
}

void SelectAdresseeScreen::finish()
{
    const SelectAdresseeResultVO result {chosenOf(m_contacts), chosenOf(m_chats)};
    // OK with nothing chosen is the same as going back. This has to come before the flag is set,
    // since onBack() does nothing once it is.
    if (!result.isAnyAdresseeSelected())
        return onBack();
    // Set before the callback, which shows the next screen: a tap or a step back during the call
    // finds the answer given.
    m_hasAnswered = true;
    order()->callback(result);
}

void SelectAdresseeScreen::onBack()
{
    if (m_hasAnswered)
        return;
    m_hasAnswered = true;
    ForwardingManager::clearForwardingMessage();
    const auto chat = std::dynamic_pointer_cast<ChatScreenData>(order()->backScreenData);
    // The chat screen is shown again only if its data came along. An order that names ChatScreen
    // without ChatScreenData falls through to the root screen, as does one that names no screen.
    if (order()->backScreen == &Screens::ChatScreen && chat)
        MobileGui::showChatScreen(chat);
    else if (order()->backScreen && order()->backScreen != &Screens::ChatScreen)
        MobileGui::changeMainScreen(*order()->backScreen, order()->backScreenData, 1);
    else
        MobileGui::changeMainScreen(Screens::RootScreen, nullptr, 1);
}

// --- Life ---

void SelectAdresseeScreen::activateScreen()
{
    // The guard pairs this with deactivateScreen(), so that the filter handler is added once and
    // removed once.
    if (_isDisposed || _isActivated)
        return;
    ListScreen::activateScreen();
    m_tabs->S_ITEM_SELECTED.add(bind<&SelectAdresseeScreen::onFilter>(this));
    m_tabs->activate();
}

void SelectAdresseeScreen::deactivateScreen()
{
    if (_isDisposed || !_isActivated)
        return;
    ListScreen::deactivateScreen();
    m_tabs->deactivate();
    m_tabs->S_ITEM_SELECTED.remove(bind<&SelectAdresseeScreen::onFilter>(this));
}

void SelectAdresseeScreen::clearView()
{
    m_tabs->dispose();
    ListScreen::clearView();
}
