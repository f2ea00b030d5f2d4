#pragma once

#include "platform/Sprite.h"

#include <vector>

// Some pale dots and a darker one that marks one of them.
class DotRow : public Sprite {
public:
    void dispose();

protected:
    void drawDots(const std::vector<int>& places, int radius);
    void mark(int dot);
    void unmark() { m_marker->setVisible(false); }

private:
    std::vector<int> m_places {};
    std::shared_ptr<Sprite> m_marker {};
};
