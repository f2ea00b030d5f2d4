#include "shapes/RoundedFill.h"

#include "platform/Pixels.h"
#include "utils/GeometryUtils.h"

namespace {
void fill(Graphics& graphics, const std::shared_ptr<Pixels>& bitmap, const Matrix& matrix, const QRectF& box,
    double corner)
{
    graphics.beginBitmapFill(bitmap, matrix.then(Matrix::translation(box.x(), box.y())), false, true);
    graphics.drawRoundRect(box.x(), box.y(), box.width(), box.height(), corner);
    graphics.endFill();
}
}

void RoundedFill::picture(
    Graphics& graphics, const std::shared_ptr<Pixels>& picture, const QRectF& box, double corner)
{
    if (picture && !picture->isFree())
        fill(graphics, picture, GeometryUtils::covering(picture->rect().size(), box.size()), box, corner);
}

void RoundedFill::content(Graphics& graphics, const Node& content, const QRectF& box, double corner)
{
    const auto bitmap = make<Pixels>(int(std::ceil(box.width())), int(std::ceil(box.height())));
    bitmap->draw(content, {.matrix = Matrix::translation(-box.x(), -box.y())});
    fill(graphics, bitmap, {}, box, corner);
}
