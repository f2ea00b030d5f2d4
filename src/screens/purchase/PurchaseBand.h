#pragma once

#include "platform/Sprite.h"

// What opens below the picture when a purchase is done. Whoever makes it draws its ground, which gives its height.
class PurchaseBand : public Sprite {
public:
    explicit PurchaseBand(int width)
        : m_width(width)
    {
    }

    // In the middle; sizes and places in fingers.
    void addDoneMark(double side, double top);
    double addText(const QString& text, double size, double top); // gives where it ends

private:
    const int m_width;
};
