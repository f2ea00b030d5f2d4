/*
 * Declares the channel tab, which feeds channels into the list, filter tabs and tap handling of
 * InnerListScreen and follows the channel signals from activation to deactivation.
 */
#pragma once

#include "screens/innerScreens/InnerListScreen.h"

class ChatVO;

// The public channels: all of them, or the user's own.
class InnerChannelsScreen : public InnerListScreen {
public:
    InnerChannelsScreen();

    void activateScreen() override;
    void deactivateScreen() override;

protected:
    void createView() override;
    void fill() override;
    bool isLoaded() const override;
    void onItemTap(const std::shared_ptr<Object>& record, int index) override;

private:
    void followManagers(bool on);
    void onChanged(const std::shared_ptr<ChatVO>& channel);
};
