/*
 * Shows a channel's shortened description and, where it applies, a notification switch above tabs
 * of people who can be viewed but not managed. The base calls addHead() during initialisation, and
 * only there is it settled whether the description exists; without one m_description stays null,
 * which drawing, activation and clearing check. A tap on a cut description opens the full text,
 * and a tap on a member opens his profile.
 */
#include "screens/chat/ChannelInfoScreen.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "gui/components/SettingsColumn.h"
#include "gui/tabs/FilterTabs.h"
#include "langs/Lang.h"
#include "screens/chat/PushSwitch.h"
#include "sys/auth/Auth.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"
#include "sys/usersManager/showProfile.h"
#include "type/Screens.h"
#include "utils/TextUtils.h"
#include "utils/shortened.h"
#include "vo/ChatVO.h"

namespace {
// Counted in UTF-16 units, as QString::size() does. Drawing and isCut() share it: a text of 150 is
// not cut and its button stays inactive, one of 151 can be tapped.
constexpr int longestDescription = 150;
int descriptionSize() { return Config::fingers(0.3); }
}

void ChannelInfoScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    ChannelPeopleScreen::initScreen(data);
    _params.title = QStringLiteral("Channel info screen");
}

// --- Above the tabs ---

void ChannelInfoScreen::addHead(SettingsColumn& head)
{
    if (!channel()->settings.info.isEmpty()) {
        head.addCaption(Lang::aboutChannel);
        m_description = make<BitmapButton>();
        m_description->setStandartButtonParams();
        m_description->setDownScale(1);
        m_description->tapCallback = bind<&ChannelInfoScreen::showDescription>(this);
        head.add(m_description);
        head.addSpace(Config::MARGIN());
    }
    // channelData may be null, so it is checked before its flag. A channel with a questionID gets
    // the switch even without a subscription.
    if ((channel()->channelData && channel()->channelData->subscribed) || !channel()->questionID().isEmpty())
        m_notifications = make<PushSwitch>(head, channel());
}

void ChannelInfoScreen::drawView()
{
    // The text has to be in the button before the base lays out the head, because the head's
    // height decides where the tabs and the list begin.
    if (m_description)
        drawDescription();
    ChannelPeopleScreen::drawView();
}

void ChannelInfoScreen::drawDescription()
{
    m_description->setX(Config::DOUBLE_MARGIN());
    // The margin is taken off on both sides: with a screen width of 1000 and a double margin of
    // 40, the text wraps at 920.
    m_description->setBitmapData(TextUtils::createTextFieldData({
                                     .text = shortened(channel()->settings.info, longestDescription),
                                     .width = double(_width - 2 * Config::DOUBLE_MARGIN()),
                                     .align = Align::Left,
                                     .fontSize = double(descriptionSize()),
                                     .wordWrap = true,
                                     .textColor = AppTheme::GREY_DARK,
                                     .isTransparent = true,
                                 }),
        true);
}

bool ChannelInfoScreen::isCut() const { return channel()->settings.info.size() > longestDescription; }

void ChannelInfoScreen::showDescription()
{
    DialogManager::alert({.title = Lang::aboutChannel, .text = channel()->settings.info, .buttons = {Lang::textOk}});
}

// --- People ---

void ChannelInfoScreen::addTabs(FilterTabs& tabs)
{
    tabs.add(Lang::inChat, presentTab, true, FilterTabs::LEFT);
    tabs.add(Lang::textModerators, runnersTab, false, FilterTabs::RIGHT);
}

ChannelPeopleScreen::Role ChannelInfoScreen::otherRole() const
{
    // Becoming a moderator of this channel swaps this screen for the moderators' one, the reverse
    // of the change declared there.
    return {ChannelsManager::ADDED_TO_MODERATORS, Screens::ChannelInfoModeratorScreen};
}

void ChannelInfoScreen::onItemTap(const std::shared_ptr<Object>& record, int)
{
    // Nothing opens for the user himself, a bot, a member in secret mode or one without a user
    // record.
    const auto member = std::dynamic_pointer_cast<ChatUserVO>(record);
    if (member && member->userVO() && !member->secretMode() && member->uid() != Auth::uid()
        && member->type() != UserVO::TYPE_BOT)
        showProfile(member->userVO());
}

// --- Life ---

void ChannelInfoScreen::activateScreen()
{
    ChannelPeopleScreen::activateScreen();
    // The base may have returned early, for instance without a channel, so its flag is checked
    // before the button is made live.
    if (_isActivated && m_description && isCut())
        m_description->activate();
}

void ChannelInfoScreen::deactivateScreen()
{
    ChannelPeopleScreen::deactivateScreen();
    if (m_description && !_isDisposed)
        m_description->deactivate();
}

void ChannelInfoScreen::clearView()
{
    // This class made the button, so it disposes of it, before the base disposes of the column
    // that holds it.
    if (m_description)
        m_description->dispose();
    ChannelPeopleScreen::clearView();
}
