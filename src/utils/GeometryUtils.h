#pragma once

#include <QPointF>
#include <cmath>

class GeometryUtils {
public:
    static double distance(QPointF a, QPointF b) { return std::hypot(a.x() - b.x(), a.y() - b.y()); }
};
