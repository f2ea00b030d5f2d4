#pragma once

#include "shapes/ShapeBox.h"

// A rectangle filled with a repeated picture, which belongs to the caller; empty without one.
class PatternShapeBox : public ShapeBox {
public:
    static constexpr double ownSize = -1;

    PatternShapeBox(std::shared_ptr<Pixels> bitmap, double width, double height)
        : ShapeBox(0, width, height)
        , m_bitmap(std::move(bitmap))
    {
    }

    const std::shared_ptr<Pixels>& bitmapData() const { return m_bitmap; }
    void setBitmapData(const std::shared_ptr<Pixels>& bitmap);
    // ownSize, or a factor by which the picture is scaled and smoothed.
    double patternScaleFactor() const { return m_factor; }
    void setPatternScaleFactor(double factor);

protected:
    void redraw() override;

private:
    std::shared_ptr<Pixels> m_bitmap;
    double m_factor = ownSize;
};
