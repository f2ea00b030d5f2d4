#pragma once

#include "platform/Sprite.h"

struct Motion;

// Slides up below a purchase that is done: what was taken, from which wallet, and what is left there.
class PurchaseFooter : public Sprite {
public:
    struct Content {
        QString total {};
        QString wallet {}; // null = none paid
        QString balance {}; // null = not known yet
    };

    static int fullHeight();
    void show(const Content& content, int width);
    void open(const Motion& motion);

private:
    void onGrows(double height);

    int m_width = 0;
    double m_inSight = 0;
};
