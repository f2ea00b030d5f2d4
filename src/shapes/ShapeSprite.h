#pragma once

#include "platform/Sprite.h"

// A drawn shape that is never stretched: setting its width, height or scale draws it anew, so that corners, borders
// and patterns keep their pixels. A corner value shows a radius of half of it.
class ShapeSprite : public Sprite {
public:
    double width() const override { return m_width; }
    double height() const override { return m_height; }
    void setWidth(double width) override;
    void setHeight(double height) override;
    // In terms of the size at construction.
    double scaleX() const override { return m_width / m_firstWidth; }
    double scaleY() const override { return m_height / m_firstHeight; }
    void setScaleX(double scale) override;
    void setScaleY(double scale) override;

    Rgb color() const { return m_colour; }
    void setColor(Rgb colour);
    double radius() const { return m_corner; }
    void setRadius(double corner);
    double transparency() const { return m_alpha; }
    void setTransparency(double alpha);

protected:
    ShapeSprite(Rgb colour, double width, double height, double transparency = 1);
    void construct() override;

    virtual void redraw(); // a rectangle, unless the shape is another
    void setLogicalSize(double width, double height);

private:
    Rgb m_colour;
    double m_width;
    double m_height;
    double m_firstWidth;
    double m_firstHeight;
    double m_alpha;
    double m_corner = 0;
};
