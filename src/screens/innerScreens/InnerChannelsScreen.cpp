#include "screens/innerScreens/InnerChannelsScreen.h"

#include "gui/list/renderers/ListConversation.h"
#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/ws/WS.h"
#include "type/Screens.h"
#include "vo/ChatVO.h"

namespace {
constexpr const char* all = "all";
constexpr const char* mine = "mine";
}

InnerChannelsScreen::InnerChannelsScreen()
    : InnerListScreen(Screens::InnerChannelsScreen, "ChannelsScreen", {{all, Lang::textAll}, {mine, Lang::textMine}})
{
}

void InnerChannelsScreen::followManagers(bool on)
{
    follow(ChannelsManager::S_CHANNELS, bind<&InnerChannelsScreen::fillWhenStill>(this), on);
    follow(ChannelsManager::S_CHANNEL_UPDATED, bind<&InnerChannelsScreen::onChanged>(this), on);
    follow(ChatManager::S_CHAT_UPDATED, bind<&InnerChannelsScreen::onChanged>(this), on);
    follow(ChatManager::S_CHAT_UNREADED_UPDATED, bind<&InnerChannelsScreen::onChanged>(this), on);
    follow(WS::S_CONNECTED, &ChannelsManager::getChannels, on);
    follow(Auth::S_NEED_AUTHORIZATION, bind<&InnerChannelsScreen::onLogout>(this), on);
}

void InnerChannelsScreen::activateScreen()
{
    InnerListScreen::activateScreen();
    if (!_isActivated)
        return;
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
    for (const auto& channel : ChannelsManager::getAllChannels())
        if (filter() == QLatin1String(all) || channel->ownerUID() == Auth::uid())
            rows.push_back(channel);
    show(rows, rendererOf<ListConversation>, {"avatarURL"});
}

void InnerChannelsScreen::onItemTap(const std::shared_ptr<Object>& record, int)
{
    const auto channel = std::dynamic_pointer_cast<ChatVO>(record);
    if (!channel)
        return;
    if (channel->uid().isEmpty())
        openScreen(Screens::CreateChannelDisclaimerScreen);
    else
        openChat(channel);
}

void InnerChannelsScreen::onChanged(const std::shared_ptr<ChatVO>& channel) { list()->updateItem(channel); }

void InnerChannelsScreen::onLogout() { list()->clear(); }
