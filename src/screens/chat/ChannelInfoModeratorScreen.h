#pragma once

#include "screens/chat/ChannelPeopleScreen.h"
#include "sys/channelsManager/ChannelsManager.h"

// Where those who run a channel appoint, kick and ban its people, and find its settings. The lists change when the
// server says so.
class ChannelInfoModeratorScreen : public ChannelPeopleScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;

protected:
    void addHead(SettingsColumn& head) override;
    void addTabs(FilterTabs& tabs) override;
    bool isRunner(const ChatUserVO& member) const override;
    Role otherRole() const override;
    void fill() override;
    void onItemTap(const std::shared_ptr<Object>& record, int index) override;

private:
    void openSettings();
    void fillBanned();
    void onBans(const QString& channelUID, const std::shared_ptr<ChannelsManager::Members>& members);
    void askForBansAnew();
    void onSettingsChanged(const QString& event, const QString& channelUID);

    void onHold(const std::shared_ptr<Object>& record);
    void removeBot(const QString& uid);

    std::shared_ptr<ChannelsManager::Members> m_banned {}; // null: to be asked for
    bool m_areBansOld = false;
};
