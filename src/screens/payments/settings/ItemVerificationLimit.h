#pragma once

#include "platform/Picture.h"
#include "sys/payments/vo/AccountLimit.h"

class Graphics;
class Sprite;

// A limit of the account as a gauge: a ring that fills with its use, green or, above 80 %, red. All in one bitmap
// without a hole, which slides at little cost.
class ItemVerificationLimit : public Picture {
public:
    explicit ItemVerificationLimit(const ItemAccountLimit& limit)
        : m_limit(limit)
    {
    }

    void draw(int screenWidth, int room); // also after a change of language
    static int centreX(int screenWidth); // of the ring; the next gauge begins as far behind it
    void dispose();

private:
    double used() const; // 1 = all
    Rgb colour() const;
    void drawRing(Graphics& graphics, QPointF centre, double radius) const;
    void addFigures(Sprite& gauge, QPointF centre, int width, double part) const;
    double addIconAndName(Sprite& gauge, QPointF place, int width, double part) const;

    ItemAccountLimit m_limit;
};
