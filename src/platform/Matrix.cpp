/*
 * Builds, joins, applies and undoes affine maps; each method gives a new value and leaves its own
 * matrix as it was.
 */
#include "platform/Matrix.h"

#include <algorithm>
#include <cmath>

Matrix Matrix::rotation(double radians)
{
    const double cosine = std::cos(radians);
    const double sine = std::sin(radians);
    // A positive angle turns the x axis towards the y axis: a quarter turn takes (1, 0) to (0, 1).
    return {cosine, sine, -sine, cosine, 0, 0};
}

// The order matters: scale(2, 2).then(translation(10, 0)) takes x = 3 to 16, the reverse order to
// 26.
Matrix Matrix::then(const Matrix& outer) const
{
    return {
        outer.a * a + outer.c * b,
        outer.b * a + outer.d * b,
        outer.a * c + outer.c * d,
        outer.b * c + outer.d * d,
        outer.a * tx + outer.c * ty + outer.tx,
        outer.b * tx + outer.d * ty + outer.ty,
    };
}

QRectF Matrix::map(const QRectF& box) const
{
    // After a turn any corner may be the outermost, so all four are mapped.
    const QPointF corners[] = {map(box.topLeft()), map(box.topRight()), map(box.bottomLeft()), map(box.bottomRight())};
    const auto [left, right]
        = std::minmax_element(std::begin(corners), std::end(corners), [](auto p, auto q) { return p.x() < q.x(); });
    const auto [top, bottom]
        = std::minmax_element(std::begin(corners), std::end(corners), [](auto p, auto q) { return p.y() < q.y(); });
    return {QPointF(left->x(), top->y()), QPointF(right->x(), bottom->y())};
}

Matrix Matrix::inverted() const
{
    const double determinant = a * d - b * c;
    if (determinant == 0)
        return {};
    // The last two undo the shift in the inverse's own scale: for a = d = 2 and tx = 10 the new tx
    // is -5, which takes 16 back to 3.
    return {
        d / determinant,
        -b / determinant,
        -c / determinant,
        a / determinant,
        (c * ty - d * tx) / determinant,
        (b * tx - a * ty) / determinant,
    };
}

double Matrix::growth() const { return std::max(std::hypot(a, b), std::hypot(c, d)); }
