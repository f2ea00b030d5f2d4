/*
 * Adds dashed lines, rounded boxes and elliptical arcs to a PathPen as moves, straight lines and
 * quadratic curves. Arcs get their points from one helper that applies the two ratios, and a band
 * is made of two arcs joined by straight edges. Since later pieces go on from where the pen
 * stands, the order of the calls makes the outline.
 */
#include "utils/BaseGraphicsUtils.h"

#include "utils/GeometryUtils.h"

#include <cmath>

namespace {
// The ratios stretch x and y separately, so an arc may belong to an ellipse: radius 10 with a
// horizontal ratio of 2 puts angle 0 at 20 to the right of the centre.
QPointF pointAt(const BaseGraphicsUtils::Segment& arc, double angle, double radius)
{
    return arc.centre
        + QPointF(std::cos(angle) * radius * arc.horizontalRatio, std::sin(angle) * radius * arc.verticalRatio);
}
}

void BaseGraphicsUtils::drawDash(PathPen& pen, QPointF from, QPointF to, double dash, double gap)
{
    const double length = GeometryUtils::distance(from, to);
    // A zero length would be divided by below, and an infinite one would keep the loop running for
    // ever.
    if (length <= 0 || !std::isfinite(length))
        return;
    pen.moveTo(from.x(), from.y());
    // A pattern without length would never end.
    if (dash + gap <= 0) {
        pen.lineTo(to.x(), to.y());
        return;
    }
    const QPointF direction = (to - from) / length;
    // A length of 12 with dash 5 and gap 5 gives strokes from 0 to 5 and from 10 to 12, the last
    // one cut at the end point.
    for (double at = 0; at < length; at += dash + gap) {
        const QPointF start = from + direction * at;
        const QPointF end = at + dash > length ? to : start + direction * dash;
        pen.moveTo(start.x(), start.y());
        pen.lineTo(end.x(), end.y());
    }
    // The line may end in a gap; the pen still has to stand at its end for whatever follows.
    pen.moveTo(to.x(), to.y());
}

void BaseGraphicsUtils::curvedBox(PathPen& pen, double x, double y, double width, double height, double radius)
{
    // Each corner is two curves that meet in the middle of the arc. The tangents of a 45° arc
    // cross at tan 22.5° = 0.414 of the radius, which 0.4 comes close to; for radius 10 that is k
    // = 4 and d = 2.93.
    const double k = 0.4 * radius; // of the control points
    const double d = (1 - 0.707107) * radius; // of the arc's middle
    const double right = x + width;
    const double bottom = y + height;
    pen.moveTo(x, y + radius);
    pen.lineTo(x, bottom - radius);
    pen.curveTo(x, bottom - radius + k, x + d, bottom - d);
    pen.curveTo(x + radius - k, bottom, x + radius, bottom);
    pen.lineTo(right - radius, bottom);
    pen.curveTo(right - radius + k, bottom, right - d, bottom - d);
    pen.curveTo(right, bottom - radius + k, right, bottom - radius);
    pen.lineTo(right, y + radius);
    pen.curveTo(right, y + radius - k, right - d, y + d);
    pen.curveTo(right - radius + k, y, right - radius, y);
    pen.lineTo(x + radius, y);
    pen.curveTo(x + radius - k, y, x + d, y + d);
    pen.curveTo(x, y + radius - k, x, y + radius);
}

void BaseGraphicsUtils::drawCircleSegment(PathPen& pen, const Segment& arc, bool newDrawing)
{
    constexpr int pieces = 8;
    const double step = (arc.endAngle - arc.startAngle) / pieces;
    // The tangents at both ends of a piece cross this far out, which makes neighbouring pieces
    // join smoothly. Half a circle of radius 100 has steps of 22.5° and control points at about
    // 101.96.
    const double controlRadius = arc.radius / std::cos(step / 2);
    if (newDrawing) {
        const QPointF start = pointAt(arc, arc.startAngle, arc.radius);
        pen.moveTo(start.x(), start.y());
    }
    for (int i = 1; i <= pieces; ++i) {
        const double angle = arc.startAngle + step * i;
        const QPointF control = pointAt(arc, angle - step / 2, controlRadius);
        const QPointF end = pointAt(arc, angle, arc.radius);
        pen.curveTo(control.x(), control.y(), end.x(), end.y());
    }
}

void BaseGraphicsUtils::drawBand(PathPen& pen, const Segment& arc, double innerRadius)
{
    drawCircleSegment(pen, arc);
    // Start and end are swapped, so the step turns negative and the inner arc runs back; the
    // outline then goes round the band once.
    const Segment back {arc.centre, arc.endAngle, arc.startAngle, innerRadius, arc.horizontalRatio, arc.verticalRatio};
    const QPointF turn = pointAt(back, back.startAngle, innerRadius);
    pen.lineTo(turn.x(), turn.y());
    drawCircleSegment(pen, back, false);
    // The inner arc ends at the start angle, so this straight edge closes the band.
    const QPointF start = pointAt(arc, arc.startAngle, arc.radius);
    pen.lineTo(start.x(), start.y());
}
