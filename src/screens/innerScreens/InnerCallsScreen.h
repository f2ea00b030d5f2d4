#pragma once

#include "screens/innerScreens/InnerListScreen.h"

class CallsHistoryItemVO;

// The log of the user's calls, all or those he has missed. Opening it marks them as seen.
class InnerCallsScreen : public InnerListScreen {
public:
    InnerCallsScreen();

    void activateScreen() override;
    void deactivateScreen() override;

protected:
    void createView() override;
    void fill() override;
    bool isLoaded() const override;
    void onItemTap(const std::shared_ptr<Object>& record, int index) override;

private:
    void followManagers(bool on);
};
