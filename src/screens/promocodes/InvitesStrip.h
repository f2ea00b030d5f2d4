#pragma once

#include "platform/Sprite.h"

class CircleAvatar;
class ReferralProgramInviteData;

// The avatars of those whom the user has invited last, with what has come of it.
class InvitesStrip : public Sprite {
public:
    // As many as fit, but few.
    void draw(const std::vector<std::shared_ptr<ReferralProgramInviteData>>& invites, int width);
    double height() const override;
    void dispose();

private:
    std::vector<std::shared_ptr<CircleAvatar>> m_avatars {};
};
