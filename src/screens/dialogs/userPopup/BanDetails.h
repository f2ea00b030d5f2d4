#pragma once

#include "data/UserBanData.h"
#include "platform/Sprite.h"

class CircleAvatar;

// Why somebody is banned in the open channel, by whom and until when; as high as there is to say.
class BanDetails : public Sprite {
public:
    BanDetails(const std::shared_ptr<UserBanData>& ban, int width)
        : m_ban(ban)
        , m_width(width)
    {
    }
    double height() const override { return m_position; }
    void dispose();

protected:
    void construct() override;

private:
    void addReason();
    void addModerator();
    void addTime();
    // Moves on below it, and gives its height.
    int addText(const QString& text, double size, Rgb colour, bool isHtml = false);
    void addLine();

    std::shared_ptr<UserBanData> m_ban;
    int m_width;
    int m_position = 0;
    std::shared_ptr<CircleAvatar> m_avatar {};
};
