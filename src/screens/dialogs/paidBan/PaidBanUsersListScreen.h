/*
 * Declares a list screen that keeps the last bans received and fills itself from them.
 */
#pragma once

#include "screens/chat/ListScreen.h"
#include "sys/usersManager/paidBan/PaidBan.h"

// Whom the signed-in user has put in jail. See PaidBan::showMyBans().
class PaidBanUsersListScreen : public ListScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;

protected:
    void fill() override;
    void onItemTap(const std::shared_ptr<Object>& record, int index) override;

private:
    void load();
    void onBans(const std::shared_ptr<const PaidBan::Bans>& bans);
    void onFullData();

    // Null until the first answer; an empty list is not null, so it ends the waiting too.
    std::shared_ptr<const PaidBan::Bans> m_bans {};
};
