#pragma once

#include "screens/chat/ChannelPeopleScreen.h"

class BitmapButton;
class PushSwitch;

// What a reader of a channel sees of it: its description, his own notifications, and its people.
class ChannelInfoScreen : public ChannelPeopleScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void clearView() override;

protected:
    void addHead(SettingsColumn& head) override;
    void addTabs(FilterTabs& tabs) override;
    Role otherRole() const override;
    void drawView() override;
    void onItemTap(const std::shared_ptr<Object>& record, int index) override;

private:
    bool isCut() const;
    void drawDescription();
    void showDescription();

    std::shared_ptr<BitmapButton> m_description {};
    std::shared_ptr<PushSwitch> m_notifications {};
};
