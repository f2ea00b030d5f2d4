#pragma once

#include "sys/imageManager/ImageUse.h"

class UserBanRavloVO;

// Tells of live bans, one at a time: an event lacks the days, and often the person's name and picture, so all that is
// fetched first. What comes meanwhile is not told.
class PaidBanNotification : public Object {
public:
    void newBan(const std::shared_ptr<UserBanRavloVO>& ban);
    // Whoever is banned may hold another record of his ban, so it comes here too.
    void onFullBan(const std::shared_ptr<UserBanRavloVO>& ban);

protected:
    void construct() override;

private:
    void proceed();
    void onBanUpdated(const QString& uid);
    void onAvatar(const QString& url, ImageUse& avatar, bool success);
    void reset();

    std::shared_ptr<UserBanRavloVO> m_ban {};
    QString m_avatarUrl {};
    bool m_isComplete = false; // but for the picture
    ImageUse m_avatar {};
};
