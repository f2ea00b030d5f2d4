/*
 * Paints bitmaps into rounded rectangles by using them as the fill, so nothing has to be masked.
 * All three methods add to the graphics without clearing it, and a missing or freed picture adds
 * nothing.
 */
#include "shapes/RoundedFill.h"

#include "platform/Pixels.h"

#include <algorithm>
#include <cmath>

namespace {
void fill(
    Graphics& graphics, const std::shared_ptr<Pixels>& bitmap, const Matrix& matrix, const QRectF& box, double corner)
{
    graphics.beginBitmapFill(bitmap, matrix.then(Matrix::translation(box.x(), box.y())), false, true);
    graphics.drawRoundRect(box.x(), box.y(), box.width(), box.height(), corner);
    graphics.endFill();
}

Matrix covering(const Pixels& picture, const QRectF& box)
{
    // The larger ratio leaves no side uncovered: a picture of 200 by 100 in a box of 100 by 100
    // gets a scale of 1, and its right half is cut off.
    const double scale = std::max(box.width() / picture.width(), box.height() / picture.height());
    return Matrix::scale(scale, scale);
}
}

void RoundedFill::picture(Graphics& graphics, const std::shared_ptr<Pixels>& picture, const QRectF& box, double corner)
{
    if (!picture || picture->isFree())
        return;
    fill(graphics, picture, covering(*picture, box), box, corner);
}

void RoundedFill::header(Graphics& graphics, const std::shared_ptr<Pixels>& picture, const QRectF& box, double corner)
{
    if (!picture || picture->isFree())
        return;
    RoundedFill::picture(graphics, picture, box, corner);
    // A plain strip over the lower corners makes them square. It uses the same matrix as the first
    // fill, so the picture runs on without a seam.
    graphics.beginBitmapFill(picture, covering(*picture, box).then(Matrix::translation(box.x(), box.y())), false, true);
    graphics.drawRect(box.x(), box.bottom() - corner, box.width(), corner);
    graphics.endFill();
}

void RoundedFill::content(Graphics& graphics, const Node& content, const QRectF& box, double corner)
{
    // Rounded up, so that a box 10.2 wide gets 11 pixels and loses no edge.
    const auto bitmap = make<Pixels>(int(std::ceil(box.width())), int(std::ceil(box.height())));
    // Moves the upper left corner of the box to the bitmap's origin.
    bitmap->draw(content, {.matrix = Matrix::translation(-box.x(), -box.y())});
    fill(graphics, bitmap, {}, box, corner);
}
