/*
 * Stacks a head, a row of tabs and a list of a channel's people, and keeps the list current.
 * createView() makes the parts; initScreen() finds the channel, lets the subclass fill head and
 * tabs, follows the managers' signals and enters the chat, and dispose() undoes the last two. A
 * chosen tab or a signal leads to new rows, built from the channel's records and the users online.
 * If no chat is found, m_channel stays null and the screen is never activated.
 */
#include "screens/chat/ChannelPeopleScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/components/ScrollPanel.h"
#include "gui/components/SettingsColumn.h"
#include "gui/list/ListUpdater.h"
#include "gui/list/renderers/ChannelUserListRenderer.h"
#include "gui/tabs/FilterTabs.h"
#include "gui/topBar/TopBarScreen.h"
#include "langs/Lang.h"
#include "screens/chat/chatOrHome.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatUsersCollection.h"
#include "sys/signals/follow.h"
#include "sys/ws/ChannelUpdate.h"
#include "vo/ChatVO.h"
#include "vo/screen/ChatSettingsData.h"

namespace {
int headSide() { return Config::DOUBLE_MARGIN(); }
int gapAboveTabs() { return Config::MARGIN() / 2; }
int tabsHeight() { return Config::fingers(0.85); }
}

// --- Building ---

void ChannelPeopleScreen::createView()
{
    ListScreen::createView();
    m_headPanel = make<ScrollPanel>();
    m_head = make<SettingsColumn>(m_headPanel);
    m_tabs = make<FilterTabs>();
    m_tabs->S_ITEM_SELECTED.add(bind<&ChannelPeopleScreen::onTab>(this));
    _view->addChild(m_headPanel->view());
    _view->addChild(m_tabs->view());
}

void ChannelPeopleScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    ListScreen::initScreen(data);
    topBar()->setData(Lang::settings);
    m_channel = chatOrHome(dataAs<ChatSettingsData>());
    if (!m_channel)
        return;
    dependOn(m_channel);
    // Subclasses read channel() while they fill the head, so it has to be set by now.
    addHead(*m_head);
    addTabs(*m_tabs);
    // Signals can arrive from here on, and onRolesChanged() uses m_channel without a check.
    followManagers(true);
    // Who comes back from a chat with one of them has left the channel for it.
    if (ChatManager::getCurrentChat() != m_channel)
        ChatManager::openChatByVO(m_channel);
    // Paired with chatExit() in dispose(), which also runs only when there is a channel.
    ChatManager::chatEnter(m_channel->uid());
    fill();
}

void ChannelPeopleScreen::drawView()
{
    const int width = _width - 2 * headSide();
    const int top = TopBarScreen::trueHeight();
    // With a top bar of 100, a head of 300 including the gap and tabs of 85, the tabs stand at 400
    // and the list at 485.
    const int headHeight = m_head->layOut({headSide(), Config::DOUBLE_MARGIN()}, width) + gapAboveTabs();
    m_headPanel->view()->setY(top);
    m_headPanel->setWidthAndHeight(_width, headHeight, false);
    m_headPanel->update();
    m_tabs->view()->setY(top + headHeight);
    m_tabs->setWidthAndHeight(_width, tabsHeight());
    // Set before the base draws, since listTop() hands this value out.
    m_listTop = top + headHeight + tabsHeight();
    ListScreen::drawView();
}

// --- Rows ---

bool ChannelPeopleScreen::isRunner(const ChatUserVO& member) const
{
    return member.isChatOwner() || member.isChatModerator();
}

List::Rows ChannelPeopleScreen::runners() const
{
    // Taken from the channel's records alone, so those who are not online are listed too.
    List::Rows rows;
    for (const Member& member : m_channel->users())
        if (isRunner(*member))
            rows.push_back(member);
    return rows;
}

// Those who run the channel first. Only the record of a member tells his role, and whether he is there in secret.
List::Rows ChannelPeopleScreen::present() const
{
    QHash<QString, Member> members;
    for (const Member& member : m_channel->users())
        members.insert(member->uid(), member);
    // Two lists keep the order within each group: if A, owner B, C and moderator D are online in
    // that order, the result is B, D, A, C.
    List::Rows rows;
    List::Rows others;
    for (const Member& present : ChatManager::getOnlineUsers(m_channel->uid())) {
        // An online user without a record in the channel is represented, and sorted, by his online
        // record.
        const Member member = members.value(present->uid(), present);
        (isRunner(*member) ? rows : others).push_back(member);
    }
    rows.insert(rows.end(), others.begin(), others.end());
    return rows;
}

void ChannelPeopleScreen::fill()
{
    const bool isPresentTab = m_tab == QLatin1String(presentTab);
    list()->updateData(isPresentTab ? present() : runners(), rendererOf<ChannelUserListRenderer>, {"avatarURL"});
    // Only the online users may still be on their way; the runners come from the channel's
    // records, which are at hand.
    setIsWaiting(isPresentTab && !ChatUsersCollection::isKnown());
}

void ChannelPeopleScreen::refill(const char* tab)
{
    // A tab that is not on show needs nothing, as onTab() fills it anew when it is chosen.
    if (m_tab == QLatin1String(tab))
        updater()->refill();
}

void ChannelPeopleScreen::onTab(const QString& tab)
{
    if (!m_channel || tab == m_tab)
        return;
    // Has to change before fill(), which picks the rows by it.
    m_tab = tab;
    list()->clear();
    fill();
}

// --- Roles ---

void ChannelPeopleScreen::onRolesChanged(const QString& event, const QString& channelUID)
{
    if (_isDisposing || channelUID != m_channel->uid())
        return;
    // The user's own role has changed, so the whole screen is replaced. Changes to other members
    // only refresh the rows.
    if (event == QLatin1String(otherRole().event)) {
        showOtherVersion();
    } else if (event == QLatin1String(ChannelUpdate::MODERATOR_ADDED)
        || event == QLatin1String(ChannelUpdate::MODERATOR_REMOVED)) {
        // At most one of these two calls has an effect, since each compares its key with the tab
        // on show.
        refill(presentTab);
        refill(runnersTab);
    }
}

void ChannelPeopleScreen::showOtherVersion()
{
    const auto own = dataAs<ChatSettingsData>();
    const auto data = make<ChatSettingsData>();
    data->chatId = m_channel->uid();
    // The way back is carried over, so leaving the other version leads where leaving this one
    // would have led.
    if (own) {
        data->chatSettings = own->chatSettings;
        data->backScreen = own->backScreen;
        data->backScreenData = own->backScreenData;
    }
    MobileGui::changeMainScreen(otherRole().screen, data);
}

// --- Life ---

void ChannelPeopleScreen::followManagers(bool on)
{
    // One function both connects and disconnects, so the handlers match; a signal added here is
    // also dropped in dispose().
    follow(ChatUsersCollection::S_USERLIST_CHANGED, bind<&ChannelPeopleScreen::onPresentChanged>(this), on);
    follow(ChannelsManager::S_CHANNEL_MODERATORS_UPDATED, bind<&ChannelPeopleScreen::onRolesChanged>(this), on);
}

void ChannelPeopleScreen::activateScreen()
{
    if (_isDisposed || _isActivated || !m_channel)
        return;
    ListScreen::activateScreen();
    m_head->activate();
    m_tabs->activate();
}

void ChannelPeopleScreen::deactivateScreen()
{
    if (_isDisposed || !_isActivated)
        return;
    ListScreen::deactivateScreen();
    m_head->deactivate();
    m_tabs->deactivate();
}

void ChannelPeopleScreen::clearView()
{
    // The column was built on the panel, so it goes first.
    m_head->dispose();
    m_headPanel->dispose();
    m_tabs->dispose();
    ListScreen::clearView();
}

void ChannelPeopleScreen::dispose()
{
    // Keeps a repeated call from leaving the chat twice for one chatEnter().
    if (_isDisposing)
        return;
    followManagers(false);
    if (m_channel)
        ChatManager::chatExit(m_channel->uid());
    ListScreen::dispose();
}
