#pragma once

#include "platform/Sprite.h"
#include "sys/imageManager/ImageUse.h"
#include "vo/users/UserUse.h"

class Picture;

// A user's round avatar, behind bars while he is banned in the question service.
class CircleAvatar : public Sprite {
public:
    // With `animate` it fades in.
    explicit CircleAvatar(bool animate = false)
        : m_animate(animate)
    {
    }

    struct Look {
        bool secret = false; // the incognito avatar
        bool showJail = true;
        bool isLarge = false; // larger than in rows: a picture of that size
    };
    void setData(const std::shared_ptr<UserVO>& user, int radius, const Look& look);
    void setData(const std::shared_ptr<UserVO>& user, int radius) { setData(user, radius, {}); }
    // After a ban has come or gone.
    void update();
    void dispose();

private:
    void onImage(const QString& url, ImageUse& image, bool success);

    bool m_animate;
    UserUse m_user {};
    int m_radius = 0;
    bool m_showJail = true;
    QString m_url {};
    ImageUse m_image {};
    std::shared_ptr<Picture> m_jail {};
};
