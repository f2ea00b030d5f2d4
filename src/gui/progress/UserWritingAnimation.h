#pragma once

#include "platform/Sprite.h"

#include <vector>

// Three dots in a square that rise in turn, for as long as it lives: somebody is writing.
class UserWritingAnimation : public Sprite {
public:
    explicit UserWritingAnimation(int side, Rgb colour = 0x000000)
        : m_side(side)
        , m_colour(colour)
    {
    }

    void setColour(Rgb colour);

protected:
    void construct() override;

private:
    void run();
    void show(double time);
    void drawDots();

    int m_side;
    Rgb m_colour;
    std::vector<std::shared_ptr<Sprite>> m_dots {};
};
