/*
 * Plain plane geometry without state.
 */
#pragma once

#include "platform/Matrix.h"

#include <QPointF>
#include <QSizeF>

#include <algorithm>
#include <cmath>

class GeometryUtils {
public:
    static double distance(QPointF a, QPointF b) { return std::hypot(a.x() - b.x(), a.y() - b.y()); }

    // Lets the middle of a picture fill the whole box.
    static Matrix covering(QSizeF picture, QSizeF box)
    {
        // The larger ratio leaves no gap: a 200 x 100 picture in a 100 x 100 box gets scale 1 and
        // tx -50. The picture's sides must not be zero.
        const double scale = std::max(box.width() / picture.width(), box.height() / picture.height());
        return {
            .a = scale,
            .d = scale,
            .tx = (box.width() - picture.width() * scale) / 2,
            .ty = (box.height() - picture.height() * scale) / 2,
        };
    }
};
