#pragma once

#include <QPointF>
#include <QRectF>

// An affine map: x' = a x + c y + tx, y' = b x + d y + ty.
struct Matrix {
    double a = 1;
    double b = 0;
    double c = 0;
    double d = 1;
    double tx = 0;
    double ty = 0;

    bool operator==(const Matrix&) const = default;

    static Matrix translation(double x, double y) { return {1, 0, 0, 1, x, y}; }
    static Matrix scale(double x, double y) { return {x, 0, 0, y, 0, 0}; }
    static Matrix rotation(double radians);

    // First this, then `outer`.
    Matrix then(const Matrix& outer) const;
    QPointF map(QPointF point) const
    {
        return {a * point.x() + c * point.y() + tx, b * point.x() + d * point.y() + ty};
    }
    // The upright box around the mapped box.
    QRectF map(const QRectF& box) const;
    // The identity when the map can't be undone.
    Matrix inverted() const;
    bool isInvertible() const { return a * d - b * c != 0; }
    // How many times longer things become, in the direction that grows more.
    double growth() const;
};
