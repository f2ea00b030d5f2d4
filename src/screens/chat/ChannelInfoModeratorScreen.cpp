/*
 * Lists a channel's people for those who manage it, with a third tab for the banned and a row
 * above that opens the settings. A tapped zone of a row and a choice in the menu of a held row
 * both end in ask(), which opens a popup and sends the request only on acceptance. The two paths
 * share one table of actions. Bans are kept in m_banned: fillBanned() shows them and asks the
 * server when they are unknown or old, and onBans() takes the answer.
 */
#include "screens/chat/ChannelInfoModeratorScreen.h"

#include "MobileGui.h"
#include "data/LinkRow.h"
#include "data/UserPopupData.h"
#include "gui/components/SettingsColumn.h"
#include "gui/list/ListUpdater.h"
#include "gui/list/renderers/ChannelBannedUserListRenderer.h"
#include "gui/list/renderers/ListLinkWithIcon.h"
#include "gui/tabs/FilterTabs.h"
#include "gui/topBar/TopBarScreen.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "screens/dialogs/userPopup/UserPopup.h"
#include "sys/auth/Auth.h"
#include "sys/auth/inThisSession.h"
#include "sys/channelsManager/BotManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/PickerData.h"
#include "sys/usersManager/showProfile.h"
#include "sys/ws/ChannelUpdate.h"
#include "sys/ws/WS.h"
#include "type/HitZoneType.h"
#include "type/Screens.h"
#include "vo/ChatVO.h"
#include "vo/screen/ChatSettingsData.h"

namespace {
constexpr const char* bannedTab = "banned";

// What can be done with a member: from his row's swipe menu, and from the menu of a held row.
struct MemberAction {
    // Compared by text with the zone that the list reports for a tap.
    const char* zone;
    const ScreenClass& popup; // asks first
    // A plain function pointer, so the lambdas below can capture nothing and get all they need as
    // arguments. Only ban reads the answer.
    void (*send)(const QString& channelUID, const QString& userUID, const UserPopupData& answer);
};

constexpr MemberAction appoint {HitZoneType::MODERATOR, Screens::SetModeratorUserPopup,
    [](const QString& channel, const QString& user, const UserPopupData&) {
        ChannelsManager::addModerator(channel, user);
    }};
constexpr MemberAction dismiss {HitZoneType::MODERATOR_REMOVE, Screens::RemoveModeratorUserPopup,
    [](const QString& channel, const QString& user, const UserPopupData&) {
        ChannelsManager::removeModerator(channel, user);
    }};
constexpr MemberAction kick {
    HitZoneType::KICK, Screens::KickUserPopup, [](const QString& channel, const QString& user, const UserPopupData&) {
        ChannelsManager::kickUser(channel, user);
    }};
constexpr MemberAction ban {HitZoneType::BAN, Screens::BanUserPopup,
    [](const QString& channel, const QString& user, const UserPopupData& answer) {
        // Relies on resultData being set: ask() puts a new UserBanData there before the popup
        // opens.
        ChannelsManager::banUser(channel, user, *answer.resultData);
    }};
constexpr MemberAction unban {
    HitZoneType::UNBAN, Screens::UnbanUserPopup, [](const QString& channel, const QString& user, const UserPopupData&) {
        ChannelsManager::unbanUser(channel, user);
    }};
// The position here becomes the id of a menu row, and onHold() turns it back into an action:
// appoint is 0, dismiss 1, kick 2, ban 3, unban 4.
constexpr const MemberAction* actions[] = {&appoint, &dismiss, &kick, &ban, &unban};

std::shared_ptr<LinkRow> menuRow(const MemberAction& action, const QString& caption, IconId icon)
{
    // The search compares addresses, so the action must be one of the constants above. A copy
    // would not be found and would get 5, one past the last valid id.
    return make<LinkRow>(caption, int(std::ranges::find(actions, &action) - std::begin(actions)), icon);
}

// The rows follow the member's state when the menu opens: a banned one gets a single row, anyone
// else three, the first of which depends on whether he is a moderator.
std::vector<std::shared_ptr<LinkRow>> menuFor(const ChatUserVO& member)
{
    if (member.banned)
        return {menuRow(unban, Lang::removeBan, IconId::DeleteIcon)};
    const bool isModerator = member.isChatModerator();
    return {
        isModerator ? menuRow(dismiss, Lang::removeModerator, IconId::ModeretorRemoveIcon)
                    : menuRow(appoint, Lang::textModerator, IconId::ModeratorIcon),
        menuRow(ban, Lang::textBan, IconId::KickIcon),
        menuRow(kick, Lang::textKick, IconId::DeleteIcon),
    };
}

// Any response but RESPONSE_ACCEPT ends without a request. The ban in force travels to the popup
// in additionalData; the menu of a held row passes none, so it is null there.
void ask(const MemberAction& action, const QString& channelUID, const std::shared_ptr<ChatUserVO>& member,
    const std::shared_ptr<UserBanData>& present = nullptr)
{
    if (!member->userVO())
        return;
    const auto data = make<UserPopupData>();
    data->data = member->userVO();
    data->isSecret = member->secretMode();
    data->resultData = make<UserBanData>();
    data->additionalData = present;
    // The popup answers after this function has returned, so the ids are copied. The action is
    // held by reference, which works because callers pass the constants above.
    data->callback = inThisSession([&action, channelUID, userUID = member->uid()](
                                       const QString& response, const std::shared_ptr<UserPopupData>& answer) {
        if (response == QLatin1String(UserPopup::RESPONSE_ACCEPT))
            action.send(channelUID, userUID, *answer);
    });
    DialogManager::showDialog(action.popup, data);
}
}

void ChannelInfoModeratorScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    ChannelPeopleScreen::initScreen(data);
    _params.title = QStringLiteral("Channel moderators screen");
    // The base leaves channel() null when there is no chat to show. The handlers below use it
    // unchecked, so none is connected then.
    if (!channel())
        return;
    list()->setContextAvaliable(true);
    list()->S_ITEM_HOLD.add(bind<&ChannelInfoModeratorScreen::onHold>(this));
    hear<ChannelsManager::S_BANS_LIST_UPDATE>(bind<&ChannelInfoModeratorScreen::onBans>(this));
    hear<ChannelsManager::S_CHANNEL_SETTINGS_UPDATED>(bind<&ChannelInfoModeratorScreen::onSettingsChanged>(this));
    // Bans may have changed while the connection was down, so those already known count as old
    // once it is back.
    hear<WS::S_CONNECTED>(bind<&ChannelInfoModeratorScreen::askForBansAnew>(this));
}

// --- The channel's settings ---

void ChannelInfoModeratorScreen::addHead(SettingsColumn& head)
{
    head.addRow({.icon = IconId::IconSettingsGrey,
        .title = Lang::channelSettings,
        .onTap = bind<&ChannelInfoModeratorScreen::openSettings>(this)});
}

void ChannelInfoModeratorScreen::openSettings()
{
    const auto own = dataAs<ChatSettingsData>();
    const auto data = make<ChatSettingsData>();
    data->chatId = channel()->uid();
    // Hands on the chatSettings this screen was opened with, or null if it was opened without a
    // ChatSettingsData.
    data->chatSettings = own ? own->chatSettings : nullptr;
    MobileGui::setBackToMainScreen(*data);
    MobileGui::changeMainScreen(Screens::ChannelSettingsScreen, data);
}

void ChannelInfoModeratorScreen::onSettingsChanged(const QString& event, const QString& channelUID)
{
    if (event == QLatin1String(ChannelUpdate::TITLE_CHANGED) && channelUID == channel()->uid())
        topBar()->updateTitle(channel()->title());
}

// --- People ---

void ChannelInfoModeratorScreen::addTabs(FilterTabs& tabs)
{
    tabs.add(Lang::inChat, presentTab, true, FilterTabs::LEFT);
    tabs.add(Lang::textModerators, runnersTab);
    // The base knows nothing of this key, so fill() has to catch it.
    tabs.add(Lang::textBanned, bannedTab, false, FilterTabs::RIGHT);
}

bool ChannelInfoModeratorScreen::isRunner(const ChatUserVO& member) const
{
    // Bots count as runners here. The base's lists call this override, so bots stand in the second
    // tab and ahead of plain members in the first.
    return ChannelPeopleScreen::isRunner(member) || member.type() == UserVO::TYPE_BOT;
}

ChannelPeopleScreen::Role ChannelInfoModeratorScreen::otherRole() const
{
    // When this event comes for the channel, the base replaces this screen with the one named
    // here.
    return {ChannelsManager::REMOVED_FROM_MODERATORS, Screens::ChannelInfoScreen};
}

void ChannelInfoModeratorScreen::fill()
{
    // The banned tab is singled out first because the base's fill() takes any key other than the
    // present one for the runners.
    tab() == QLatin1String(bannedTab) ? fillBanned() : ChannelPeopleScreen::fill();
}

void ChannelInfoModeratorScreen::fillBanned()
{
    // Three cases: with no list yet, the rows are cleared, waiting is shown and a request goes
    // out; with an old list, its rows stay and a request goes out; with a fresh one, the rows are
    // shown and nothing is asked.
    if (m_banned)
        list()->updateData(*m_banned, rendererOf<ChannelBannedUserListRenderer>, {"avatarURL"});
    else
        list()->clear();
    setIsWaiting(!m_banned);
    if (!m_banned || m_areBansOld)
        ChannelsManager::getBannedUsers(channel()->uid());
}

// An empty list is one, too: only without any it is asked for.
void ChannelInfoModeratorScreen::onBans(
    const QString& channelUID, const std::shared_ptr<ChannelsManager::Members>& members)
{
    if (_isDisposing || channelUID != channel()->uid())
        return;
    if (!members)
        return askForBansAnew();
    m_banned = members;
    // Both fields are set before the refill, so a fillBanned() that follows finds fresh bans and
    // does not ask the server again.
    m_areBansOld = false;
    // Secret mode is carried over from the channel's own record of the same user. A banned user
    // without such a record stays as he came.
    for (const Member& banned : *m_banned)
        if (const Member member = channel()->getUser(banned->uid()); member && member->secretMode())
            banned->setSecret(true);
    refill(bannedTab);
}

// The known ones stay on show until the answer comes: an empty list would say that nobody is banned.
void ChannelInfoModeratorScreen::askForBansAnew()
{
    // The flag serves the other tabs: if the banned are not on show, no request is made now, and
    // fillBanned() makes it when their tab is opened.
    m_areBansOld = true;
    if (tab() == QLatin1String(bannedTab))
        ChannelsManager::getBannedUsers(channel()->uid());
}

// --- What can be done with them ---

void ChannelInfoModeratorScreen::onItemTap(const std::shared_ptr<Object>& record, int index)
{
    const auto member = std::dynamic_pointer_cast<ChatUserVO>(record);
    if (!member || member->uid() == Auth::uid())
        return;
    const bool isBot = member->type() == UserVO::TYPE_BOT;
    const QString zone = list()->tappedZone(index);
    // Zones go before the row as a whole: a tap on a kick zone asks about kicking and never
    // reaches the profile below.
    for (const MemberAction* action : actions)
        if (zone == QLatin1String(action->zone))
            return ask(*action, channel()->uid(), member, member->banData);
    // This zone is not in the table. It removes a bot without a popup, and for anyone else the tap
    // ends here without effect.
    if (zone == QLatin1String(HitZoneType::DELETE)) {
        if (isBot)
            removeBot(member->uid());
    } else if (member->banned) {
        // Outside the zones, a tap on a banned member's row offers to lift the ban instead of
        // opening his profile.
        ask(unban, channel()->uid(), member, member->banData);
    } else if (member->userVO() && !isBot && !member->secretMode()) {
        showProfile(member->userVO());
    }
}

void ChannelInfoModeratorScreen::onHold(const std::shared_ptr<Object>& record)
{
    const auto member = std::dynamic_pointer_cast<ChatUserVO>(record);
    // Neither the user's own row nor the owner's has a menu.
    if (!member || member->uid() == Auth::uid() || member->isChatOwner())
        return;
    // A member in secret mode is titled as incognito, so that the menu does not give away his
    // name.
    DialogManager::showDialog(Screens::ScreenLinksDialog,
        pickerData<LinkRow>({
            .title = member->secretMode() ? QString(Lang::textIncognito) : member->name(),
            .rows = menuFor(*member),
            .renderer = rendererOf<ListLinkWithIcon>,
            .callback = inThisSession([member, channelUID = channel()->uid()](const std::shared_ptr<LinkRow>& row) {
                // Ids from menuRow() start at 0, so a negative one names no action and must not be
                // used as an index.
                if (!row || row->id < 0)
                    return;
                // The menu is still closing.
                Delayed::answer(1, inThisSession([=, action = actions[row->id]] { ask(*action, channelUID, member); }));
            }),
            .showFullTitle = true,
        }));
}

void ChannelInfoModeratorScreen::removeBot(const QString& uid)
{
    BotManager::removeBotFromChannel(channel()->uid(), uid);
    // The list is rebuilt right after the request, without waiting for a signal.
    updater()->refill();
}
