#pragma once

#include "platform/Sprite.h"

class Picture;
class UserBanRavloVO;

// The plate on a banned user's profile: why he is in jail, and who has paid for it.
class PaidBanSticker : public Sprite {
public:
    void draw(const UserBanRavloVO& ban, int width);
    void dispose();

protected:
    void construct() override;

private:
    std::shared_ptr<Picture> m_reason {};
    std::shared_ptr<Picture> m_payer {};
};
