#pragma once

#include "platform/Sprite.h"
#include "platform/TextField.h"

class CircleAvatar;
class Picture;
class UserBanRavloVO;

// A strip that slides into view above its own position for a moment: who was just put in jail, and why. A tap opens his
// profile.
class BanStatusClip : public Sprite {
public:
    // After his own ban the user goes to his settings, where he can get out of jail.
    explicit BanStatusClip(const Callback<>& openSettings = {})
        : m_openSettings(openSettings)
    {
    }
    void setSize(int width);
    void activate(); // from now on it shows what PaidBan tells
    void deactivate();
    void show(const std::shared_ptr<UserBanRavloVO>& ban);
    void dispose();

protected:
    void construct() override;

private:
    void layOut();
    void slideTo(double y, const Callback<>& onEnd);
    void onSlidIn();
    void slideOut();
    void onSlidOut();
    void onTap();

    Callback<> m_openSettings;
    int m_width = 0;
    std::shared_ptr<UserBanRavloVO> m_ban {};
    std::shared_ptr<Sprite> m_content {};
    std::shared_ptr<CircleAvatar> m_avatar {};
    std::shared_ptr<TextField> m_title {};
    std::shared_ptr<TextField> m_reason {};
    std::shared_ptr<Picture> m_arrow {};
};
