/*
 * Draws dashed lines and quadratic curves into a sprite's graphics. lineTo() and curveTo() measure
 * the way from m_pen, walk() splits it by the pattern, and a callback draws each dash from two
 * fractions between 0 and 1. What is left of a dash or gap is kept between calls, so the pattern
 * runs on round corners. Styles and fills go straight to the graphics.
 */
#include "utils/DashedLine.h"

#include "utils/GeometryUtils.h"

#include <algorithm>
#include <cmath>

namespace {
// Lengths add up with tiny errors; what is shorter than this is nothing.
constexpr double hair = 1e-9;

struct Curve {
    QPointF start;
    QPointF control;
    QPointF end;

    // Interpolates on both legs and then between the two results: heights 0, 8 and 0 give 4 at t =
    // 0.5.
    QPointF at(double t) const
    {
        const QPointF a = start + (control - start) * t;
        return a + (control + (end - control) * t - a) * t;
    }

    // Adds up straight chords, so the result never exceeds the curve's true length beyond rounding
    // and gets closer with more chords.
    double length(int chords) const
    {
        double sum = 0;
        for (int i = 1; i <= chords; ++i)
            sum += GeometryUtils::distance(at(double(i - 1) / chords), at(double(i) / chords));
        return sum;
    }

    // The control point of the piece between two parameters.
    QPointF controlOf(double from, double to) const
    {
        // The same steps as in at(), but with `from` in the first and `to` in the second. From 0
        // to 1 this gives the curve's own control point.
        const QPointF a = start + (control - start) * from;
        return a + (control + (end - control) * from - a) * to;
    }
};
}

DashedLine::DashedLine(const std::shared_ptr<Sprite>& target, double on, double off)
    : m_target(target)
    , m_on(on)
    , m_off(off)
{
}

void DashedLine::setDash(double on, double off)
{
    // A rest carried over from the old pattern is still used up before the new lengths apply.
    m_on = on;
    m_off = off;
}

// Needs a positive, finite length, which both callers check, since positions are divided by it.
template <class Dash> void DashedLine::walk(double length, Dash dash)
{
    // A pattern without length is a plain line.
    if (m_on + m_off <= 0 || m_on < 0 || m_off < 0) {
        dash(0, 1);
        return;
    }
    // With 5 on, 3 off and a length of 7, starting with a full dash, this draws from 0 to 5 and
    // spends 2 on the gap. m_carry keeps the remaining 1, with which the next line begins.
    for (double at = 0; length - at > hair;) {
        const double left = m_carry > 0 ? m_carry : m_inDash ? m_on : m_off;
        const double step = std::min(left, length - at);
        // The last dash gets exactly 1 as its end, so that it meets the corner despite rounding.
        const bool reachesEnd = length - at - step <= hair;
        if (step > 0 && m_inDash)
            dash(at / length, reachesEnd ? 1 : (at + step) / length);
        at += step;
        m_carry = left - step;
        // A rest this small counts as used up; otherwise rounding would leave a sliver before the
        // switch between dash and gap.
        if (m_carry <= hair) {
            m_carry = 0;
            m_inDash = !m_inDash;
        }
    }
}

void DashedLine::moveTo(double x, double y)
{
    m_pen = {x, y};
    // Moves the pen only; the pattern goes on from where it was.
    graphics().moveTo(x, y);
}

void DashedLine::lineTo(double x, double y)
{
    const QPointF start = m_pen;
    const QPointF end(x, y);
    const double length = GeometryUtils::distance(start, end);
    if (length <= 0 || !std::isfinite(length))
        return;
    walk(length, [&](double from, double to) {
        const QPointF first = start + (end - start) * from;
        const QPointF last = start + (end - start) * to;
        graphics().moveTo(first.x(), first.y());
        graphics().lineTo(last.x(), last.y());
    });
    // The graphics may still stand at the end of the last dash, so both pens are brought to the
    // true end point.
    moveTo(x, y);
}

void DashedLine::curveTo(double controlX, double controlY, double x, double y)
{
    const Curve curve {m_pen, {controlX, controlY}, {x, y}};
    // At least one chord, because a sum over none would be 0 and the curve would be skipped.
    const double length = curve.length(std::max(1, _curveaccuracy));
    if (length <= 0 || !std::isfinite(length))
        return;
    // Fractions of the length serve as curve parameters here. A curve is not run through at even
    // speed, so its dashes are only roughly as long as set.
    walk(length, [&](double from, double to) {
        const QPointF first = curve.at(from);
        const QPointF control = curve.controlOf(from, to);
        const QPointF last = curve.at(to);
        graphics().moveTo(first.x(), first.y());
        graphics().curveTo(control.x(), control.y(), last.x(), last.y());
    });
    moveTo(x, y);
}

void DashedLine::clear() { graphics().clear(); }

void DashedLine::lineStyle(double thickness, Rgb colour, double alpha)
{
    graphics().lineStyle(thickness, colour, alpha);
}

void DashedLine::beginFill(Rgb colour, double alpha) { graphics().beginFill(colour, alpha); }

void DashedLine::beginGradientFill(
    QPointF from, QPointF to, const std::vector<Graphics::GradientStop>& stops, Gradient gradient)
{
    // For a radial fill `from` is the centre and `to` a point on the rim; for a linear one they
    // are the ends of the axis.
    if (gradient == Gradient::Radial)
        graphics().beginRadialFill(from, GeometryUtils::distance(from, to), stops);
    else
        graphics().beginLinearFill(from, to, stops);
}

void DashedLine::endFill() { graphics().endFill(); }
