/*
 * Turns display objects into bitmaps, fits them into boxes, draws basic shapes and releases what
 * is no longer needed. Scaling goes through getMinScale, which keeps the whole image inside the
 * box, or getMaxScale, which covers the box and lets the rest stick out. Functions that return a
 * bitmap leave it to the caller to dispose. Temporary bitmaps must live until the drawing that
 * uses them is done, so disposing comes last.
 */
#include "gui/lightbox/UILayout.h"

#include "Config.h"
#include "platform/Picture.h"
#include "sys/theme/AppTheme.h"

#include <cmath>

namespace {
// An empty object has no scale that would fit; it keeps its own.
void scaleBy(Node& object, double scale)
{
    // An object of 0 by 0 makes getMinScale divide by zero, and the infinite result would spoil
    // the object's matrix.
    if (!std::isfinite(scale))
        return;
    // The factor was worked out from the current size, which already contains the current scale,
    // so it is multiplied in and does not replace it.
    object.setScaleX(object.scaleX() * scale);
    object.setScaleY(object.scaleY() * scale);
}

// Thickness comes in hundredths of a finger size.
int lineWidth(double thickness) { return std::max(1, int(0.01 * Config::FINGER_SIZE() * thickness)); }

std::shared_ptr<ImageBitmapData> plain(const char* name, int width, int height, Rgb color)
{
    return make<ImageBitmapData>(QLatin1String(name), width, height, false, color);
}

std::shared_ptr<ImageBitmapData> drawn(const char* name, int width, int height, const Sprite& shape)
{
    auto bitmap = make<ImageBitmapData>(QLatin1String(name), width, height);
    UILayout::draw(*bitmap, shape, {0, 0});
    return bitmap;
}
}

// The size is rounded to the nearest pixel: 20.6 gives 21 and 20.4 gives 20. The object's own
// position goes into the drawing too, so it has to stand at 0, 0 to start at the corner of the
// bitmap.
std::shared_ptr<ImageBitmapData> UI::getSnapshot(const std::shared_ptr<Node>& object, const QString& name)
{
    if (!object)
        return nullptr;
    auto bitmap = make<ImageBitmapData>(
        name.isEmpty() ? QStringLiteral("UI.Snapshot") : name, int(object->width() + 0.5), int(object->height() + 0.5));
    bitmap->draw(*object, UILayout::asShown(*object));
    return bitmap;
}

// The bitmap is as large as the scaled object and not as the box: 300 by 100 fitted into 60 by 60
// gives 60 by 20. If the instance is not destroyed, it keeps the new scale.
std::shared_ptr<ImageBitmapData> UI::renderAsset(
    const std::shared_ptr<Node>& instance, double fitWidth, double fitHeight, bool destroyInstance, const QString& name)
{
    if (!instance)
        return nullptr;
    // An earlier scale must not count, so that the same instance gives the same result when it is
    // rendered again.
    instance->setScale(1);
    scaleBy(*instance, getMinScale(instance->width(), instance->height(), fitWidth, fitHeight));
    auto bitmap = getSnapshot(instance, name);
    // Only after the snapshot, because destroy empties the graphics and disposes the bitmap that
    // were just drawn.
    if (destroyInstance)
        destroy(instance);
    return bitmap;
}

std::shared_ptr<ImageBitmapData> UI::drawAssetToRoundRect(
    const std::shared_ptr<Node>& instance, int sideSize, bool destroyInstance, const QString& name)
{
    const auto picture = renderAsset(instance, sideSize, sideSize, destroyInstance);
    if (!picture)
        return nullptr;
    const auto stamp = make<Sprite>();
    drawElipseSquare(stamp->graphics(), sideSize, sideSize / 2.0, {.bitmap = picture});
    auto bitmap = getSnapshot(stamp, name);
    // The stamp is filled with this picture, so it may go only once the snapshot has been drawn.
    disposeBMD(picture);
    return bitmap;
}

// The relatively wider side decides. For 300 by 100 in a box of 60 by 60, 3 is at least 1, so the
// width counts and the scale is 60 / 300 = 0.2.
double UI::getMinScale(double imageWidth, double imageHeight, double fitWidth, double fitHeight)
{
    return imageWidth / imageHeight >= fitWidth / fitHeight ? fitWidth / imageWidth : fitHeight / imageHeight;
}

double UI::getMaxScale(int imageWidth, int imageHeight, double fitWidth, double fitHeight)
{
    // As doubles, since dividing the integers would cut the ratio off: 300 / 200 would be 1. For
    // 300 by 100 and a box of 60 by 60 the height decides, and a scale of 0.6 gives 180 by 60.
    const double width = imageWidth;
    const double height = imageHeight;
    return width / height <= fitWidth / fitHeight ? fitWidth / width : fitHeight / height;
}

void UI::scaleToFit(Node& object, double fitWidth, double fitHeight)
{
    // Place, rotation and scale are reset before measuring, so the result does not depend on how
    // the object stood before.
    object.setPosition(0, 0);
    object.setRotation(0);
    object.setScale(1);
    scaleBy(object, getMinScale(object.width(), object.height(), fitWidth, fitHeight));
}

// Starts from the object's present scale and rotation. The position comes last because it needs
// the new size, and it may fall between pixels.
void UI::fitAndCentrate(Node& object, double fitWidth, double fitHeight)
{
    scaleBy(object, getMinScale(object.width(), object.height(), fitWidth, fitHeight));
    object.setPosition((fitWidth - object.width()) / 2, (fitHeight - object.height()) / 2);
}

void UI::fillAndCentrate(Node& object, double fitWidth, double fitHeight)
{
    scaleBy(object, getMaxScale(int(object.width()), int(object.height()), fitWidth, fitHeight));
    // The larger side sticks out equally at both ends: an object of 180 by 60 over a box of 60 by
    // 60 goes to -60, 0. Nothing is clipped here.
    object.setPosition(int((fitWidth - object.width()) / 2), int((fitHeight - object.height()) / 2));
}

std::shared_ptr<ImageBitmapData> UI::scaleManual(
    const std::shared_ptr<ImageBitmapData>& source, double ratio, bool disposeSource)
{
    auto bitmap = make<ImageBitmapData>(
        QStringLiteral("UI.scaleManual"), int(source->width() * ratio), int(source->height() * ratio));
    bitmap->draw(*source, {.matrix = Matrix::scale(ratio, ratio), .quality = Quality::High});
    if (disposeSource)
        disposeBMD(source);
    return bitmap;
}

// Covers the whole area and loses what lies outside. A source of 300 by 200 for 150 by 150 is
// scaled by 0.75 to 225 by 150 and shifted left by 37, half of the surplus without its fraction.
std::shared_ptr<ImageBitmapData> UI::drawAreaCentered(const Pixels& source, int width, int height)
{
    auto bitmap = make<ImageBitmapData>(QStringLiteral("UI.ChatBackgroundImage"), width, height);
    const double scale = getMaxScale(source.width(), source.height(), width, height);
    Matrix matrix = Matrix::scale(scale, scale);
    matrix.tx = int((width - source.width() * scale) / 2);
    matrix.ty = int((height - source.height() * scale) / 2);
    bitmap->draw(source, {.matrix = matrix, .quality = Quality::High});
    return bitmap;
}

// One pixel long. At a finger size of 80 a thickness of 3 gives 2.4, cut to 2 pixels, and a
// thickness of 1 still gives one pixel instead of none.
std::shared_ptr<ImageBitmapData> UI::getHorizontalLine(double lineThickness, Rgb color)
{
    return plain("UI.getHorizontalLine", 1, lineWidth(lineThickness), color);
}

std::shared_ptr<ImageBitmapData> UI::getVerticalLine(double lineThickness, Rgb color)
{
    return plain("UI.getVerticalLine", lineWidth(lineThickness), 1, color);
}

std::shared_ptr<ImageBitmapData> UI::getColorTexture(Rgb color) { return plain("UI.getColorTexture", 5, 5, color); }

std::shared_ptr<ImageBitmapData> UI::drawBitmapSqare(Rgb color, int width, int height)
{
    return plain("UI,drawBitmapSqare", width, height, color);
}

std::shared_ptr<ImageBitmapData> UI::drawRoundedSqareBitmap(
    Rgb color, int width, int height, double radius, double opacity)
{
    const auto shape = make<Sprite>();
    drawRoundRect(shape->graphics(),
        {
            .color = color,
            .width = double(width),
            .height = double(height),
            .topLeft = radius,
            .topRight = radius,
            .bottomLeft = radius,
            .bottomRight = radius,
            .opacity = opacity,
        });
    return drawn("UI,drawRoundedSqareBitmap", width, height, *shape);
}

std::shared_ptr<ImageBitmapData> UI::drawInputUnderLine(
    Rgb color, int width, int height, double thickness, double opacity)
{
    const auto shape = make<Sprite>();
    Graphics& graphics = shape->graphics();
    graphics.beginFill(color, opacity);
    // A frame that is open at the top. The sides end where the bottom line begins, so the
    // rectangles do not overlap in the corners: with a height of 40 and a thickness of 2 they run
    // from 0 to 38.
    graphics.drawRect(0, height - thickness, width, thickness);
    graphics.drawRect(0, 0, thickness, height - thickness);
    graphics.drawRect(width - thickness, 0, thickness, height - thickness);
    graphics.endFill();
    return drawn("UI.drawInputUnderLine", width, height, *shape);
}

std::shared_ptr<ImageBitmapData> UI::renderPlaneWidthLogo(
    int width, int height, const std::shared_ptr<Pixels>& logo, double scaleFactor, double shiftX)
{
    // A factor of -1 means the logo's own size; shiftX has no effect then.
    const bool isScaled = scaleFactor != -1;
    Matrix matrix;
    if (isScaled)
        matrix = {.a = scaleFactor, .d = scaleFactor, .tx = shiftX};
    const auto plane = make<Sprite>();
    plane->graphics().beginBitmapFill(logo, matrix, true, isScaled);
    plane->graphics().drawRect(0, 0, width, height);
    plane->graphics().endFill();
    return getSnapshot(plane);
}

std::shared_ptr<ImageBitmapData> UI::getTopBarLayeredBitmapData(const LayeredBackground& look)
{
    // The offsets are added to look.height: 50 with 20 above and 5 below makes 75, and the bottom
    // strip starts at 70. The base colour fills everything first and stays visible between the
    // strips.
    const int height = look.height + look.topOffset + look.bottomOffset;
    auto bitmap = plain("UI.getTopBarLayeredBitmapData", look.width, height, look.baseColor);
    bitmap->fill({0, 0, look.width, look.topOffset}, look.topColor);
    bitmap->fill({0, height - look.bottomOffset, look.width, look.bottomOffset}, look.bottomColor);
    return bitmap;
}

std::shared_ptr<Sprite> UI::getTopBarShape()
{
    auto shape = make<Sprite>();
    shape->graphics().beginFill(AppTheme::RED_MEDIUM);
    shape->graphics().drawRect(0, 0, 1, Config::APPLE_TOP_OFFSET() + Config::TOP_BAR_HEIGHT());
    shape->graphics().endFill();
    return shape;
}

// Clears what the graphics held before, so it has to come first when more is drawn into them. The
// path starts below the top left corner and runs clockwise, with each corner as the control point
// of its curve; a radius of 0 gives a sharp corner. The radii are used as given, without a limit
// from the size.
Graphics& UI::drawRoundRect(Graphics& graphics, const RoundRect& shape)
{
    const double width = std::max(1.0, shape.width);
    const double height = std::max(1.0, shape.height);
    graphics.clear();
    // A thickness of 0 means no border, and then borderColor is not used.
    if (shape.thick != 0)
        graphics.lineStyle(shape.thick, shape.borderColor);
    graphics.beginFill(shape.color, shape.opacity);
    graphics.moveTo(0, shape.topLeft);
    graphics.curveTo(0, 0, shape.topLeft, 0);
    graphics.lineTo(width - shape.topRight, 0);
    graphics.curveTo(width, 0, width, shape.topRight);
    graphics.lineTo(width, height - shape.bottomRight);
    graphics.curveTo(width, height, width - shape.bottomRight, height);
    graphics.lineTo(shape.bottomLeft, height);
    graphics.curveTo(0, height, 0, height - shape.bottomLeft);
    graphics.lineTo(0, shape.topLeft); // the end of the fill draws no line
    graphics.endFill();
    return graphics;
}

void UI::drawSegmentRoundRect(
    Graphics& graphics, Rgb color, double width, double height, double leftRadius, double rightRadius, double opacity)
{
    drawRoundRect(graphics,
        {
            .color = color,
            .width = width,
            .height = height,
            .topLeft = leftRadius,
            .topRight = rightRadius,
            .bottomLeft = leftRadius,
            .bottomRight = rightRadius,
            .opacity = opacity,
        });
}

void UI::drawElipseSquare(Graphics& graphics, double size, double radius, const ShapeFill& fill)
{
    SuperEllipse::draw(graphics, {0, 0, size, size}, radius, fill);
}

void UI::drawRoundRectSuperEllipse(Graphics& graphics, const QRectF& box, double radius, const ShapeFill& fill)
{
    SuperEllipse::draw(graphics, box, radius, fill);
}

void UI::colorize(Node& object, Rgb color) { object.setColour(ColourTransform::tint(color)); }

// Detaches the object and empties it according to its kind; its children are not visited. The
// bitmap of a Picture is disposed as well, so a Picture that shows a shared bitmap must not be
// passed here.
void UI::destroy(const std::shared_ptr<Node>& object)
{
    if (!object)
        return;
    object->removeFromParent();
    if (const auto sprite = std::dynamic_pointer_cast<Sprite>(object); sprite && sprite->hasGraphics())
        sprite->graphics().clear();
    if (const auto field = std::dynamic_pointer_cast<TextField>(object))
        field->setText({});
    if (const auto picture = std::dynamic_pointer_cast<Picture>(object))
        replaceBitmap(*picture, nullptr);
}

void UI::safeRemoveChild(const std::shared_ptr<Node>& object)
{
    if (object)
        object->removeFromParent();
}

// Null is accepted, so callers can pass optional bitmaps without a check.
void UI::disposeBMD(const std::shared_ptr<Pixels>& bitmap)
{
    if (bitmap)
        bitmap->dispose();
}

// The picture's old bitmap is disposed, so nobody else may still need it. Passing null just
// releases it.
void UI::replaceBitmap(Picture& picture, const std::shared_ptr<Pixels>& bitmap)
{
    // Owners that draw into the same bitmap again hand it over again.
    if (picture.bitmap() != bitmap)
        disposeBMD(picture.bitmap());
    picture.setBitmap(bitmap);
}
