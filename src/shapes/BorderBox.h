#pragma once

#include "shapes/Box.h"

// A rectangle with a border, inside its size or around it; a touch anywhere on it is a touch on the whole box.
class BorderBox : public Box {
public:
    struct Border {
        Rgb colour = 0;
        double thickness = 1;
        bool inner = true;
    };
    BorderBox(Rgb colour, const Border& border, double width, double height, double corner = 0);

    double thickness() const { return m_border.thickness; }
    void setThickness(double thickness);
    Rgb borderColor() const { return m_border.colour; }
    void setBorderColor(Rgb colour);
    double borderTransparency() const { return m_borderAlpha; }
    void setBorderTransparency(double alpha);
    void setSize(int width, int height) { setLogicalSize(width, height); }

protected:
    void construct() override;
    void redraw() override;

private:
    Border m_border;
    double m_borderAlpha = 1;
    double m_firstCorner;
};
