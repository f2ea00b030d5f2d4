#pragma once

#include "platform/Sprite.h"

class OnlineStatus;
class UserVO;

// The line below a person's avatar: the devices on which he is online, and his name in the trading community.
class ProfileStatus : public Sprite {
public:
    // Administrators see the login and uid of who is not in the community.
    void draw(const UserVO& user, const std::shared_ptr<OnlineStatus>& presence, bool isForAdmin);
};
