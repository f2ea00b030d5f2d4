/*
 * Lists the channels that ChannelsManager holds and adds a round button that leads to the channel
 * search. A signal about the whole list ends in a new fill, while one about a single channel just
 * updates its row. While the tab is active it also listens for changes on the server, so
 * activation and deactivation must stay paired.
 */
#include "screens/innerScreens/InnerChannelsScreen.h"

#include "Config.h"
#include "gui/button/HidableButton.h"
#include "gui/list/renderers/ListConversation.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/auth/Auth.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"
#include "sys/ws/WS.h"
#include "type/Screens.h"
#include "vo/ChatVO.h"

namespace {
constexpr const char* all = "all";
constexpr const char* mine = "mine";

std::shared_ptr<ImageBitmapData> drawSearchButton()
{
    // Sizes derive from the finger size: with a side of 80 the disc has radius 40, the icon is 40
    // wide, and the offset (80 - 40) / 2 = 20 centres it.
    const int side = Config::FINGER_SIZE();
    const int icon = side / 2;
    const auto disc = make<Sprite>();
    disc->graphics().beginFill(AppTheme::RED_MEDIUM);
    disc->graphics().drawCircle(side / 2.0, side / 2.0, side / 2.0);
    disc->graphics().endFill();
    const auto glass = make<Picture>(makeIcon(IconId::SearchButtonIconWhite, icon, icon));
    glass->setPosition((side - icon) / 2, (side - icon) / 2);
    disc->addChild(glass);
    const auto face = make<ImageBitmapData>(QStringLiteral("SearchChannels"), side, side);
    face->draw(*disc, {.quality = Quality::High});
    return face;
}
}

InnerChannelsScreen::InnerChannelsScreen()
    : InnerListScreen(Screens::InnerChannelsScreen, "ChannelsScreen", {{all, Lang::textAll}, {mine, Lang::textMine}})
{
}

void InnerChannelsScreen::createView()
{
    InnerListScreen::createView();
    addButton(+[] { openScreen(Screens::SearchChannelScreen); });
    button()->setDesign(drawSearchButton());
}

void InnerChannelsScreen::followManagers(bool on)
{
    follow(ChannelsManager::S_CHANNELS, bind<&InnerChannelsScreen::fillWhenStill>(this), on);
    follow(ChannelsManager::S_CHANNEL_UPDATED, bind<&InnerChannelsScreen::onChanged>(this), on);
    follow(ChatManager::S_CHAT_UPDATED, bind<&InnerChannelsScreen::onChanged>(this), on);
    follow(ChatManager::S_CHAT_UNREADED_UPDATED, bind<&InnerChannelsScreen::onChanged>(this), on);
    // After a reconnect the list is asked for again, as changes may have been missed while the
    // socket was down.
    follow(WS::S_CONNECTED, &ChannelsManager::getChannels, on);
}

void InnerChannelsScreen::activateScreen()
{
    InnerListScreen::activateScreen();
    if (!_isActivated)
        return;
    // Signals are connected before the request, so that an answer given at once would still be
    // heard.
    followManagers(true);
    ChannelsManager::getChannels();
    ChannelsManager::listenChannelsChanges();
}

void InnerChannelsScreen::deactivateScreen()
{
    if (!_isActivated)
        return;
    InnerListScreen::deactivateScreen();
    followManagers(false);
    ChannelsManager::stopListenChannelsChanges();
}

void InnerChannelsScreen::fill()
{
    List::Rows rows;
    // Under "mine" a channel passes when its owner is the signed-in user; under "all" the owner is
    // not looked at.
    for (const auto& channel : ChannelsManager::getAllChannels())
        if (filter() == QLatin1String(all) || channel->ownerUID() == Auth::uid())
            rows.push_back(channel);
    show(rows, rendererOf<ListConversation>, {"avatarURL"});
}

bool InnerChannelsScreen::isLoaded() const { return ChannelsManager::isListHeld(); }

void InnerChannelsScreen::onItemTap(const std::shared_ptr<Object>& record, int)
{
    const auto channel = std::dynamic_pointer_cast<ChatVO>(record);
    if (!channel)
        return;
    // A record without a uid has no chat to open, so it leads to the start of creating a channel.
    if (channel->uid().isEmpty())
        openScreen(Screens::CreateChannelDisclaimerScreen);
    else
        openChat(channel);
}

void InnerChannelsScreen::onChanged(const std::shared_ptr<ChatVO>& channel) { list()->updateItem(channel); }
