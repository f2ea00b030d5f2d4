#pragma once

#include "shapes/ShapeSprite.h"

// A raised rectangle: its face leaves a strip of the side's colour along the bottom. Draws nothing until it may, so
// that many changes cost one drawing.
class Box3D : public ShapeSprite {
public:
    Box3D(Rgb colour, Rgb sideColour, double width, double height, uint sideHeight = 4, double transparency = 1)
        : ShapeSprite(colour, width, height, transparency)
        , m_sideColour(sideColour)
        , m_sideHeight(sideHeight)
    {
    }

    Rgb sideColor() const { return m_sideColour; }
    void setSideColor(Rgb colour);
    uint sideHeight() const { return m_sideHeight; }
    void setSideHeight(uint height);
    bool allowRedraw() const { return m_allowRedraw; }
    void setAllowRedraw(bool allow);

protected:
    void redraw() override;

private:
    Rgb m_sideColour;
    uint m_sideHeight;
    bool m_allowRedraw = false;
};
