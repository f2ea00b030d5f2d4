#pragma once

#include "platform/Sprite.h"

// Six short segments that colour from the left, the stronger the more.
class StrenghtIndicator : public Sprite {
public:
    void setWidth(double width) override;
    void setStrenghtLevel(int level); // 0 to 6
    void dispose();

protected:
    void construct() override;

private:
    void redraw();

    double m_width = 100;
    int m_level = 0;
    bool m_isDisposed = false;
};
