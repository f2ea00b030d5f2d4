#pragma once

// Whatever can follow a path: a drawing, or a pen that dashes it.
class PathPen {
public:
    virtual ~PathPen() = default;
    virtual void moveTo(double x, double y) = 0;
    virtual void lineTo(double x, double y) = 0;
    virtual void curveTo(double controlX, double controlY, double x, double y) = 0;
};
