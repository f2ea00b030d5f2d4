#include "screens/chat/selectAdressee/SelectAdresseeScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/button/RectangleButton.h"
#include "gui/list/ListUpdater.h"
#include "gui/tabs/FilterTabs.h"
#include "gui/topBar/TopBarScreen.h"
#include "langs/Lang.h"
#include "screens/chat/selectAdressee/ListChatsItemModel.h"
#include "screens/chat/selectAdressee/ListItemSelectableChatsOrContacts.h"
#include "screens/chat/selectAdressee/ListUsersItemModel.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/chatManager/ForwardingManager.h"
#include "sys/phonebookManager/PhonebookManager.h"
#include "sys/signals/follow.h"
#include "sys/theme/AppTheme.h"
#include "type/Screens.h"
#include "vo/screen/ChatScreenData.h"

namespace {
constexpr const char* chatsTab = "selectChat";
constexpr const char* contactsTab = "selectContacts";

using Order = SelectAresseeScreenDataVO;
using Item = IContactsChatsSelectionListItem;

void chooseForForwarding(const ChatNeighbours::OnChosen& chosen)
{
    const auto order = make<Order>();
    order->title = Lang::forwardMessageScreenTitle;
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

template <class Rows> QStringList chosenOf(const Rows& rows)
{
    QStringList uids;
    for (const auto& row : rows)
        if (row->status == Item::Chosen && !row->uid().isEmpty())
            uids += row->uid();
    return uids;
}
}

void SelectAdresseeScreen::init() { ChatNeighbours::chooseAddressee = &chooseForForwarding; }

// --- View ---

void SelectAdresseeScreen::createView()
{
    BaseScreen::createView();
    m_list = make<List>("SelectAdressee");
    m_list->setBackground(true);
    m_list->setMask();
    m_updater = make<ListUpdater>(m_list, bind<&SelectAdresseeScreen::fill>(this));
    m_tabs = make<FilterTabs>();
    m_tabs->add(Lang::textChats, chatsTab, true, FilterTabs::LEFT);
    m_tabs->add(Lang::textContacts, contactsTab, false, FilterTabs::RIGHT);
    m_topBar = make<TopBarScreen>();
    _view->addChild(m_list->view());
    _view->addChild(m_tabs->view());
    _view->addChild(m_topBar);
}

void SelectAdresseeScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    if (!order())
        _data = make<Order>();
    _params.title = QStringLiteral("Select adressee screen");
    m_topBar->setData(order()->title.isEmpty() ? QString(Lang::selectUsers) : order()->title);
    m_tabs->view()->setVisible(order()->selectAdresseeType == Order::Type::Both);
    m_filter = order()->selectAdresseeType == Order::Type::Contacts ? contactsTab : chatsTab;
    if (!order()->isSelectSingleAdressee) {
        m_ok = make<RectangleButton>(Lang::textOk, AppTheme::RED_MEDIUM);
        m_ok->setStandartButtonParams();
        m_ok->setDownScale(1);
        m_ok->tapCallback = bind<&SelectAdresseeScreen::finish>(this);
        _view->addChild(m_ok);
    }
    // So that it slides in with what is known already.
    fill();
    followManagers(true);
    if (order()->selectAdresseeType != Order::Type::Chats)
        PhonebookManager::getPhones();
    if (order()->selectAdresseeType != Order::Type::Contacts)
        ChatManager::getChats();
}

void SelectAdresseeScreen::drawView()
{
    m_topBar->drawView(_width);
    int top = TopBarScreen::trueHeight();
    if (m_tabs->view()->visible()) {
        m_tabs->view()->setY(top);
        m_tabs->setWidthAndHeight(_width, Config::TOP_BAR_HEIGHT());
        top += Config::TOP_BAR_HEIGHT();
    }
    int bottom = _height;
    if (m_ok) {
        m_ok->setWidth(_width);
        bottom -= m_ok->getHeight();
        m_ok->setY(bottom);
    }
    m_list->view()->setY(top);
    m_list->setWidthAndHeight(_width, bottom - top);
    m_list->tapperInstance()->setBounds();
}

// --- Rows ---

void SelectAdresseeScreen::followManagers(bool on)
{
    follow(PhonebookManager::S_PHONES, bind<&ListUpdater::refill>(m_updater.get()), on);
    follow(ChatManager::S_LATEST, bind<&ListUpdater::refill>(m_updater.get()), on);
}

void SelectAdresseeScreen::fill()
{
    if (order()->selectAdresseeType != Order::Type::Chats) {
        m_contacts.clear();
        for (const auto& record : PhonebookManager::getTandemContacts()) {
            const auto person = std::dynamic_pointer_cast<UserView>(record);
            if (person && !order()->ignoringUserIDs.contains(person->uid()))
                m_contacts.push_back(make<ListUsersItemModel>(person));
        }
    }
    const auto* chats = ChatManager::allChats();
    if (chats && order()->selectAdresseeType != Order::Type::Contacts) {
        m_chats.clear();
        for (const auto& chat : *chats)
            if (!order()->ignoringChatIDs.contains(chat->uid()))
                m_chats.push_back(make<ListChatsItemModel>(chat));
    }
    const Rows& rows = m_filter == contactsTab ? m_contacts : m_chats;
    m_list->updateData(rows, rendererOf<ListItemSelectableChatsOrContacts>, {"avatarURL"});
}

void SelectAdresseeScreen::onFilter(const QString& id)
{
    m_filter = id;
    const Rows& rows = m_filter == contactsTab ? m_contacts : m_chats;
    m_list->setData(rows, rendererOf<ListItemSelectableChatsOrContacts>, {"avatarURL"});
}

// --- The choice ---

void SelectAdresseeScreen::onItemTap(const std::shared_ptr<Object>& record, int index)
{
    const auto row = std::dynamic_pointer_cast<Item>(record);
    if (!row || m_hasAnswered)
        return;
    row->status = row->status == Item::Chosen ? Item::NotChosen : Item::Chosen;
    if (order()->isSelectSingleAdressee)
        finish();
    else
        m_list->updateItemByIndex(index);
}

void SelectAdresseeScreen::finish()
{
    const SelectAdresseeResultVO result {chosenOf(m_contacts), chosenOf(m_chats)};
    if (!result.isAnyAdresseeSelected())
        return onBack();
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
    if (_isDisposed || _isActivated)
        return;
    BaseScreen::activateScreen();
    m_topBar->activate();
    m_tabs->S_ITEM_SELECTED.add(bind<&SelectAdresseeScreen::onFilter>(this));
    m_tabs->activate();
    m_list->S_ITEM_TAP.add(bind<&SelectAdresseeScreen::onItemTap>(this));
    m_list->activate();
    m_updater->activate();
    if (m_ok)
        m_ok->activate();
}

void SelectAdresseeScreen::deactivateScreen()
{
    if (_isDisposed || !_isActivated)
        return;
    BaseScreen::deactivateScreen();
    m_updater->deactivate();
    m_topBar->deactivate();
    m_tabs->deactivate();
    m_tabs->S_ITEM_SELECTED.remove(bind<&SelectAdresseeScreen::onFilter>(this));
    m_list->deactivate();
    m_list->S_ITEM_TAP.remove(bind<&SelectAdresseeScreen::onItemTap>(this));
    if (m_ok)
        m_ok->deactivate();
}

void SelectAdresseeScreen::clearView()
{
    m_topBar->dispose();
    m_tabs->dispose();
    m_list->dispose();
    if (m_ok)
        m_ok->dispose();
    BaseScreen::clearView();
}

void SelectAdresseeScreen::dispose()
{
    if (_isDisposing)
        return;
    followManagers(false);
    BaseScreen::dispose();
}
