#pragma once

#include "platform/Sprite.h"

// Three dots and a mark that steps over them while something is awaited.
class DotLoader : public Sprite {
public:
    void startAnim();
    void stopAnim(); // where it stands; a later start goes on from there
    void dispose();

protected:
    void construct() override;

private:
    void step();

    std::shared_ptr<Sprite> m_marker {};
    int m_step = 0;
    bool m_isAnimating = false;
};
