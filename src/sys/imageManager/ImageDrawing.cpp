/*
 * Scales, crops, turns and draws pictures, either into bitmaps or as fills of a Graphics.
 * getSize() does the arithmetic: it gives the scaled size, the scale of each axis and the offsets
 * that centre the picture in its box, and placed() makes a matrix of a scale and a position. Some
 * callers pass those offsets and others the corner of the box, so an overhang is cut differently.
 * rotate() disposes of its source, and so does resize() unless clone is set.
 */
#include "sys/imageManager/ImageManager.h"

#include "Config.h"
#include "platform/Sprite.h"
#include "platform/Stage.h"
#include "shapes/SuperEllipse.h"
#include "sys/echo/echo.h"
#include "utils/GeometryUtils.h"

namespace {
bool isLive(const std::shared_ptr<ImageBitmapData>& bitmap) { return bitmap && !bitmap->isDisposed(); }

Matrix placed(const ImageManager::Size& size, QPointF at)
{
    return {.a = size.scaleX, .d = size.scaleY, .tx = at.x(), .ty = at.y()};
}

void drawInto(const std::shared_ptr<ImageBitmapData>& target, const ImageBitmapData& bitmap, const QRectF& box,
    ImageManager::Scale scale, const std::optional<QRectF>& clip, double radians)
{
    if (!target || bitmap.isDisposed())
        return;
    const auto size
        = ImageManager::getSize(bitmap.width(), bitmap.height(), int(box.width()), int(box.height()), scale);
    // The turn comes after the placing, so it swings the whole box round the origin of the target,
    // not round the picture's centre.
    const Matrix matrix = placed(size, box.topLeft()).then(Matrix::rotation(radians));
    // The offsets of getSize() are not used: the picture lies at the box's corner, and what
    // reaches beyond the box is cut only by clip.
    target->draw(bitmap, {.matrix = matrix, .clip = clip});
}
}

ImageManager::Size ImageManager::getSize(int width, int height, int boxWidth, int boxHeight, Scale scale)
{
    // Guards the divisions by width and height below.
    if (width <= 0 || height <= 0)
        return {};
    if (scale == SCALE_EXACT_FIT)
        return {boxWidth, boxHeight, double(boxWidth) / width, double(boxHeight) / height, 0, 0};
    if (scale == SCALE_NONE)
        return {width, height, 1, 1, 0, 0};
    const double fittedHeight = double(height) * boxWidth / width;
    Size size {.width = boxWidth, .height = int(fittedHeight)};
    // SCALE_PORPORTIONAL covers the box; anything else that gets here fits inside it. For 400 by
    // 200 in a box of 100 by 100, fittedHeight is 50: covering takes 200 by 100 with x at -50,
    // fitting keeps 100 by 50 with y at 25.
    if (scale == SCALE_PORPORTIONAL ? fittedHeight < boxHeight : fittedHeight > boxHeight) {
        size.width = int(double(width) * boxHeight / height);
        size.height = boxHeight;
    }
    // Taken from the cut-off sizes: 300 by 199 fitted into 100 by 100 becomes 100 by 66, so the
    // scales are 0.3333 and 0.3317.
    size.scaleX = double(size.width) / width;
    size.scaleY = double(size.height) / height;
    size.x = (boxWidth - size.width) / 2;
    size.y = (boxHeight - size.height) / 2;
    return size;
}

ImageManager::Size ImageManager::thumbOf(QSize picture)
{
    constexpr int side = Config::MAX_UPLOAD_THUMB_SIZE;
    // FileUploader makes thumbnails by this and ImageLoader recognises them by the exact size, so
    // both must go through the same rounding.
    return getSize(picture.width(), picture.height(), side, side);
}

std::shared_ptr<ImageBitmapData> ImageManager::resize(const std::shared_ptr<ImageBitmapData>& image, const Resize& to)
{
    if (to.width == 0 || to.height == 0) {
        echo("ImageManager", "resize", "no size");
        return image;
    }
    // The image itself comes back, even with clone set, so a caller must not count on a second
    // bitmap.
    if (image->width() == to.width && image->height() == to.height)
        return image;
    const Size size = getSize(image->width(), image->height(), to.width, to.height, to.scale);
    // With crop the bitmap is as large as the box and a negative offset cuts both sides alike: 400
    // by 200 covering 100 by 100 shows source x from 100 to 300. Without crop it is 200 by 100 and
    // holds the whole picture.
    auto bitmap = to.crop ? make<ImageBitmapData>(image->name(), to.width, to.height)
                          : make<ImageBitmapData>("ImageManager -> resize()." + to.customName, size.width, size.height);
    const QPointF at = to.crop ? QPointF(size.x, size.y) : QPointF();
    bitmap->draw(*image, {.matrix = placed(size, at), .quality = Quality::High});
    if (!to.clone)
        image->dispose();
    return bitmap;
}

std::shared_ptr<ImageBitmapData> ImageManager::fitted(const std::shared_ptr<ImageBitmapData>& image, int longestSide)
{
    const bool fits = image->width() <= longestSide && image->height() <= longestSide;
    return fits ? image : resize(image, {.width = longestSide, .height = longestSide, .clone = true});
}

std::shared_ptr<ImageBitmapData> ImageManager::rotate(const std::shared_ptr<ImageBitmapData>& source, double radians)
{
    // Compared exactly, so a quarter turn has to be given as one of the constants; other angles
    // keep the sides as they are.
    const bool isQuarter = radians == ANGLE_90 || radians == ANGLE_270;
    const int width = isQuarter ? source->height() : source->width();
    const int height = isQuarter ? source->width() : source->height();
    auto bitmap = make<ImageBitmapData>(source->name(), width, height);
    // Centre to the origin, turn, then on to the new centre: a quarter turn of 400 by 200 shifts
    // by -200, -100 and then by 100, 200. Without the shifts it would turn about its corner.
    const Matrix matrix = Matrix::translation(-source->width() / 2.0, -source->height() / 2.0)
                              .then(Matrix::rotation(radians))
                              .then(Matrix::translation(width / 2.0, height / 2.0));
    bitmap->draw(*source, {.matrix = matrix, .smooth = false});
    source->dispose();
    return bitmap;
}

ImageManager::Size ImageManager::resizeBitmap(Node& picture, int width, int height, Scale scale)
{
    if (width == 0 || height == 0)
        return {};
    const Size size = getSize(int(picture.width()), int(picture.height()), width, height, scale);
    picture.setWidth(size.width);
    picture.setHeight(size.height);
    return size;
}

void ImageManager::drawGraphicImage(
    Graphics& graphics, const std::shared_ptr<ImageBitmapData>& bitmap, const GraphicImage& look)
{
    if (!isLive(bitmap))
        return;
    const QRectF& box = look.box;
    const Size size = getSize(bitmap->width(), bitmap->height(), int(box.width()), int(box.height()), look.scale);
    // Crop narrows the rectangle, not the fill, which starts at the box's corner: a picture scaled
    // to 200 by 100 shows its left half in a box of 100 by 100.
    const double width = look.crop ? std::min<double>(size.width, box.width()) : size.width;
    const double height = look.crop ? std::min<double>(size.height, box.height()) : size.height;
    if (look.bgColor)
        graphics.fillRect(box.x(), box.y(), width, height, *look.bgColor);
    graphics.beginBitmapFill(bitmap, placed(size, box.topLeft()), false, true);
    graphics.drawRect(box.x(), box.y(), width, height);
    graphics.endFill();
}

void ImageManager::drawGraphicCircleImage(
    Graphics& graphics, double radius, const std::shared_ptr<ImageBitmapData>& bitmap)
{
    if (!isLive(bitmap))
        return;
    const double side = 2 * radius;
    const Matrix matrix = GeometryUtils::covering(bitmap->rect().size(), {side, side});
    SuperEllipse::draw(graphics, {0, 0, side, side}, radius, {.bitmap = bitmap, .matrix = matrix});
}

void ImageManager::drawGraphicRectangleImage(
    Graphics& graphics, const QRectF& box, double radius, const std::shared_ptr<ImageBitmapData>& bitmap)
{
    if (isLive(bitmap))
        SuperEllipse::draw(graphics, box, radius, {.bitmap = bitmap});
}

void ImageManager::drawCircleImageToBitmap(
    ImageBitmapData& target, const std::shared_ptr<ImageBitmapData>& bitmap, double radius)
{
    const auto shape = make<Sprite>();
    drawGraphicCircleImage(shape->graphics(), radius, bitmap);
    target.draw(*shape, {.quality = Quality::High});
}

void ImageManager::drawRoundedRectImageToBitmap(
    ImageBitmapData& target, const std::shared_ptr<ImageBitmapData>& bitmap, double width, double height, double corner)
{
    if (!isLive(bitmap))
        return;
    const Size size = getSize(bitmap->width(), bitmap->height(), int(width), int(height));
    const auto shape = make<Sprite>();
    // Here the offsets are used, so an overhang is cut evenly on both sides.
    shape->graphics().beginBitmapFill(bitmap, placed(size, QPointF(size.x, size.y)), false);
    shape->graphics().drawRoundRect(0, 0, width, height, corner);
    shape->graphics().endFill();
    target.draw(*shape);
}

std::shared_ptr<ImageBitmapData> ImageManager::drawTextFieldToGraphic(
    Graphics& graphics, QPointF at, const QString& text, double textWidth, const std::optional<TextFormat>& format)
{
    const auto field = make<TextField>();
    field->setMultiline(true);
    field->setWordWrap(true);
    field->setFormat(format.value_or(TextFormat {.size = Config::FINGER_SIZE() * 0.15}));
    field->setWidth(textWidth);
    field->setAutoSize(AutoSize::Left);
    field->setText(text);

    // Measured after setText(), as auto-sizing lets the height follow the wrapped text.
    auto bitmap = make<ImageBitmapData>("textField." + text.left(12), int(field->width()), int(field->height()));
    bitmap->draw(*field);
    // The fill moves with the rectangle; without the shift the text would start at the origin of
    // the graphics.
    graphics.beginBitmapFill(bitmap, Matrix::translation(at.x(), at.y()), false, true);
    graphics.drawRect(at.x(), at.y(), bitmap->width(), bitmap->height());
    graphics.endFill();
    return bitmap;
}

void ImageManager::drawTextFieldToBitmapData(Pixels& target, QPointF at, const TextField& field)
{
    target.draw(field, {.matrix = Matrix::translation(at.x(), at.y())});
}

void ImageManager::drawImageToBitmap(const std::shared_ptr<ImageBitmapData>& target, const ImageBitmapData& bitmap,
    const QRectF& box, Scale scale, const std::optional<QRectF>& clip)
{
    drawInto(target, bitmap, box, scale, clip, 0);
}

void ImageManager::drawImageToBitmapWithAngle(const std::shared_ptr<ImageBitmapData>& target,
    const ImageBitmapData& bitmap, const QRectF& box, Scale scale, const std::optional<QRectF>& clip, double radians)
{
    drawInto(target, bitmap, box, scale, clip, radians);
}
