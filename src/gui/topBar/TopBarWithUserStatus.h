#pragma once

#include "gui/topBar/TopBarScreen.h"

class OnlineStatus;
class StatusLine;
enum class UserBlockStatusType;

// With a line below the title that says whether a user is online or blocked.
class TopBarWithUserStatus : public TopBarScreen {
public:
    void activate(double delay = 0.15) override;
    void deactivate() override;
    void dispose() override;

protected:
    void setTitleY(double y) override;

    QString statusUserUID {}; // without one there is no such line

private:
    void onOnlineChanged(const std::shared_ptr<OnlineStatus>& status);
    void onBlockChanged(const QString& uid, UserBlockStatusType change);
    void drawStatus();

    bool m_isOnline = false;
    bool m_isBlocked = false;
    std::shared_ptr<StatusLine> m_status {}; // from the first report on
};
