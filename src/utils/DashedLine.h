#pragma once

#include "platform/Sprite.h"

#include <array>

// A pen that dashes what it draws. The pattern runs on from one segment to the next, around corners too.
class DashedLine : public PathPen {
public:
    DashedLine(const std::shared_ptr<Sprite>& target, double on, double off);

    int _curveaccuracy = 6; // chords by which a curve is measured

    void setDash(double on, double off);
    std::array<double, 2> getDash() const { return {m_on, m_off}; }

    void moveTo(double x, double y) override;
    void lineTo(double x, double y) override;
    void curveTo(double controlX, double controlY, double x, double y) override;

    void clear();
    void lineStyle(double thickness, Rgb colour, double alpha = 1);
    void beginFill(Rgb colour, double alpha = 1);
    // From one point to the other, or from a centre to a point of the rim.
    enum class Gradient { Linear, Radial };
    void beginGradientFill(QPointF from, QPointF to, const std::vector<Graphics::GradientStop>& stops,
        Gradient gradient = Gradient::Linear);
    void endFill();

private:
    // Walks the pattern over a length; `dash` gets each dash, as parts of the way: from and to.
    template <class Dash> void walk(double length, Dash dash);
    Graphics& graphics() { return m_target->graphics(); }

    std::shared_ptr<Sprite> m_target;
    double m_on;
    double m_off;
    bool m_inDash = true;
    double m_carry = 0; // what is left of the dash or gap; 0: a whole one begins
    QPointF m_pen {};
};
