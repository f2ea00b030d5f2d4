#pragma once

#include "platform/Sprite.h"
#include "sys/payments/vo/AccountLimit.h"

class Picture;

// A limit of the account as a gauge: a ring that fills with its use, green or, from 80 % on, red.
class ItemVerificationLimit : public Sprite {
public:
    explicit ItemVerificationLimit(const ItemAccountLimit& limit)
        : m_limit(limit)
    {
    }

    void draw(int width); // the screen's; also after a change of language
    static int centreX(int width); // of the ring
    void dispose();

protected:
    void construct() override;

private:
    void drawRing(QPointF centre, double radius);

    ItemAccountLimit m_limit;
    double m_used = 0; // 1 = all
    Rgb m_colour = 0;
    std::shared_ptr<Picture> m_percent {};
    std::shared_ptr<Picture> m_amount {};
    std::shared_ptr<Picture> m_maximum {};
    std::shared_ptr<Picture> m_icon {};
    std::shared_ptr<Picture> m_name {};
};
