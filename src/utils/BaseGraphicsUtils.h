#pragma once

#include "platform/PathPen.h"

#include <QPointF>

// Paths in the line style and fill that the caller has set.
class BaseGraphicsUtils {
public:
    static void drawDash(PathPen& pen, QPointF from, QPointF to, double dash = 5, double gap = 5);
    // A closed rectangle with corners of this true radius.
    static void curvedBox(PathPen& pen, double x, double y, double width, double height, double radius);

    struct Segment {
        QPointF centre {};
        double startAngle = 0; // radians, clockwise from the right
        double endAngle = 0;
        double radius = 0;
        double horizontalRatio = 1;
        double verticalRatio = 1;
    };
    // An arc; one that is no new drawing goes on from where the pen stands.
    static void drawCircleSegment(PathPen& pen, const Segment& arc, bool newDrawing = true);
    // The closed band between an arc and the same one with another radius.
    static void drawBand(PathPen& pen, const Segment& arc, double innerRadius);
};
