/*
 * Records drawing calls as a list of layers, each a path with one style, and paints them in the
 * order in which they were begun. What is drawn goes into the current fill and the current line
 * alike, as far as there are any; Data keeps their indices, the pen and the number of the present
 * outline. Painting, hit tests and bounds all read this list. Changes to it raise the version and
 * drop the cached bounds.
 */
#include "platform/Graphics.h"

#include "platform/Canvas.h"

#include <QPainter>
#include <QPainterPath>
#include <QPen>
#include <algorithm>
#include <cmath>
#include <optional>
#include <variant>

namespace {
struct Solid {
    Rgb colour = 0;
    double alpha = 1;
};

struct Gradient {
    QPointF from {};
    QPointF to {}; // a radial one: the centre and a point on the rim
    bool radial = false;
    std::vector<Graphics::GradientStop> stops {};
};

struct Texture {
    std::shared_ptr<Pixels> bitmap {};
    Matrix matrix {};
    bool repeat = true;
    bool smooth = false;
};

struct Line {
    double thickness = 1;
    Rgb colour = 0;
    double alpha = 1;
};

using Style = std::variant<Solid, Gradient, Texture, Line>;

struct Layer {
    Style style;
    QPainterPath path {};
    int outline = 0; // the last one that it has joined
    bool isLine() const { return std::holds_alternative<Line>(style); }
};

constexpr double thinnest = 1;

QPen penOf(const Line& line, const QColor& colour)
{
    return {colour, line.thickness, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin};
}

QBrush brushOf(const Canvas& canvas, const Gradient& gradient)
{
    const auto stops = [&](QGradient& result) {
        // Qt ignores a stop outside 0..1; clamped, one at 1.2 counts as 1.
        for (const auto& stop : gradient.stops)
            result.setColorAt(std::clamp(stop.ratio, 0.0, 1.0), canvas.shown(stop.colour, stop.alpha));
        return QBrush(result);
    };
    if (!gradient.radial) {
        QLinearGradient linear(gradient.from, gradient.to);
        return stops(linear);
    }
    // The radius comes back as the distance to the rim: centre (10, 10) and rim (15, 10) give 5.
    QRadialGradient radial(gradient.from, QLineF(gradient.from, gradient.to).length());
    return stops(radial);
}

// The part of the picture in the box; beyond its edges their pixels go on.
QImage extended(const QImage& image, const QRect& box)
{
    QImage result(box.size(), image.format());
    if (result.isNull())
        return result;
    // Columns up to before repeat the first pixel, those from until on the last. An image 10 wide
    // and a box from -2, 15 wide, give 2 and 12: two columns repeated, ten copied, three repeated.
    const int before = std::clamp(-box.left(), 0, box.width());
    const int until = std::clamp(image.width() - box.left(), before, box.width());
    for (int y = 0; y < result.height(); ++y) {
        // Rows above or below the image read its first or last row again.
        const auto* from
            = reinterpret_cast<const Argb*>(image.constScanLine(std::clamp(y + box.top(), 0, image.height() - 1)));
        auto* to = reinterpret_cast<Argb*>(result.scanLine(y));
        std::fill(to, to + before, from[0]);
        std::copy_n(from + box.left() + before, until - before, to + before);
        std::fill(to + until, to + box.width(), from[image.width() - 1]);
    }
    return result;
}

QTransform transformOf(const Matrix& m) { return {m.a, m.b, m.c, m.d, m.tx, m.ty}; }

QBrush brushOf(const QImage& image, const Matrix& place)
{
    QBrush brush(image);
    brush.setTransform(transformOf(place));
    return brush;
}

QBrush brushOf(const Canvas& canvas, const Texture& texture, const QRectF& drawing)
{
    const Matrix& own = texture.matrix;
    const QImage image = canvas.shown(*texture.bitmap, texture.smooth ? own.then(canvas.matrix()).growth() : 1);
    // The inverse is needed below to find the part that is seen; without one the brush stays
    // empty.
    if (!own.isInvertible() || image.isNull())
        return {};
    // The image to show may differ in size from the bitmap, but has to cover the same area: a
    // bitmap 100 wide, shown by an image of 200, is scaled by 0.5 before its own matrix applies.
    Matrix place = Matrix::scale(
        double(texture.bitmap->width()) / image.width(), double(texture.bitmap->height()) / image.height())
                       .then(own);
    if (texture.repeat)
        return brushOf(image, place);
    // A caret that blinks before a large picture must not copy all of it.
    const QRectF seen = drawing & canvas.visibleBox();
    if (seen.isEmpty())
        return {};
    // The visible part in pixels of the image, with one more on each side so that smoothing finds
    // neighbours at the rim.
    const QRect needed = place.inverted().map(seen).toAlignedRect().adjusted(-1, -1, 1, 1);
    // The piece begins at needed's corner, so it is moved there first, still in image pixels, and
    // only then placed.
    return brushOf(extended(image, needed), Matrix::translation(needed.x(), needed.y()).then(place));
}
}

// The current layers are kept as indices, because the vector may move its elements when it grows.
struct Graphics::Data {
    std::vector<Layer> layers {};
    std::optional<Line> line {};
    int fill = -1; // the layers now drawn into
    int stroke = -1;
    QPointF pen {};
    // Starts at 1 while a layer starts at 0, so that the first segment in any layer begins with a
    // moveTo.
    int outline = 1;
    quint64 version = 0;
    mutable std::optional<QRectF> bounds {};

    void change()
    {
        ++version;
        bounds.reset();
    }

    template <class Function> void draw(Function add)
    {
        change();
        // The line's layer is made only when something is drawn. By then the fill's layer exists,
        // so the line lies above it, and a style that is never used leaves no layer.
        if (line && stroke < 0) {
            stroke = int(layers.size());
            layers.push_back({*line});
        }
        if (fill >= 0)
            add(layers[std::size_t(fill)]);
        if (stroke >= 0)
            add(layers[std::size_t(stroke)]);
    }

    template <class Function> void segment(Function add)
    {
        draw([&](Layer& layer) {
            // A layer that has not joined this outline yet starts at the pen; one that has just
            // goes on. After moveTo(0, 0), the first lineTo puts a moveTo into the path, the
            // second does not.
            if (std::exchange(layer.outline, outline) != outline)
                layer.path.moveTo(pen);
            add(layer.path);
        });
    }

    template <class Function> void shape(QPointF end, Function add)
    {
        draw([&](Layer& layer) { add(layer.path); });
        pen = end;
        // The next segment must start at the pen, not go on from the shape's own path.
        ++outline;
    }

    void beginFill(Style style)
    {
        change();
        fill = int(layers.size());
        // Forces a new line layer, as the old one lies below this fill.
        stroke = -1;
        layers.push_back({std::move(style)});
        ++outline;
    }
};

Graphics::Graphics()
    : m_data(std::make_unique<Data>())
{
}

Graphics::~Graphics() = default;

void Graphics::clear()
{
    // The count goes on over the reset: from 0 it could reach a number that a reader has kept, and
    // the change would go unnoticed.
    const quint64 version = m_data->version;
    *m_data = {};
    m_data->version = version + 1;
}

void Graphics::lineStyle(double thickness, Rgb colour, double alpha)
{
    m_data->line = Line {thickness, colour, alpha};
    // The layer in the new style comes with the next drawing; what is drawn already keeps its own.
    m_data->stroke = -1;
    ++m_data->outline;
}

void Graphics::noLine()
{
    m_data->line.reset();
    m_data->stroke = -1;
}

void Graphics::beginFill(Rgb colour, double alpha) { m_data->beginFill(Solid {colour, alpha}); }

void Graphics::beginLinearFill(QPointF from, QPointF to, std::vector<GradientStop> stops)
{
    m_data->beginFill(Gradient {from, to, false, std::move(stops)});
}

void Graphics::beginRadialFill(QPointF centre, double radius, std::vector<GradientStop> stops)
{
    m_data->beginFill(Gradient {centre, centre + QPointF(radius, 0), true, std::move(stops)});
}

void Graphics::beginBitmapFill(std::shared_ptr<Pixels> bitmap, const Matrix& matrix, bool repeat, bool smooth)
{
    // No texture layer is ever without a bitmap, which version() and brushOf() rely on.
    if (bitmap)
        m_data->beginFill(Texture {std::move(bitmap), matrix, repeat, smooth});
    else
        endFill();
}

void Graphics::endFill()
{
    // The layers stay in the list; only later drawing no longer reaches them.
    m_data->fill = -1;
    m_data->stroke = -1;
    ++m_data->outline;
}

void Graphics::moveTo(double x, double y)
{
    m_data->pen = {x, y};
    ++m_data->outline;
}

void Graphics::lineTo(double x, double y)
{
    m_data->segment([=](QPainterPath& path) { path.lineTo(x, y); });
    m_data->pen = {x, y};
}

void Graphics::curveTo(double controlX, double controlY, double x, double y)
{
    m_data->segment([=](QPainterPath& path) { path.quadTo(controlX, controlY, x, y); });
    m_data->pen = {x, y};
}

void Graphics::drawRect(double x, double y, double width, double height)
{
    m_data->shape({x, y}, [=](QPainterPath& path) { path.addRect(x, y, width, height); });
}

void Graphics::fillRect(double x, double y, double width, double height, Rgb colour, double alpha)
{
    beginFill(colour, alpha);
    drawRect(x, y, width, height);
    endFill();
}

void Graphics::drawRoundRect(double x, double y, double width, double height, double corner)
{
    drawRoundRect(x, y, width, height, corner, corner);
}

void Graphics::drawRoundRect(double x, double y, double width, double height, double cornerWidth, double cornerHeight)
{
    // A corner is at most as wide as the rectangle: 20 on a width of 12 gives a radius of 6.
    const double across = std::min(cornerWidth, width) / 2;
    const double down = std::min(cornerHeight, height) / 2;
    if (across <= 0 || down <= 0)
        drawRect(x, y, width, height);
    else
        m_data->shape({x, y}, [=](QPainterPath& path) { path.addRoundedRect({x, y, width, height}, across, down); });
}

void Graphics::drawCircle(double x, double y, double radius)
{
    drawEllipse(x - radius, y - radius, radius * 2, radius * 2);
}

void Graphics::drawEllipse(double x, double y, double width, double height)
{
    m_data->shape({x, y}, [=](QPainterPath& path) { path.addEllipse({x, y, width, height}); });
}

QRectF Graphics::bounds() const
{
    // Kept until change() drops it.
    if (m_data->bounds)
        return *m_data->bounds;
    QRectF all;
    for (const Layer& layer : m_data->layers) {
        if (layer.path.isEmpty())
            continue;
        QRectF box = layer.path.boundingRect();
        if (const auto* line = std::get_if<Line>(&layer.style)) {
            // Half of a line lies on either side of its path: a thickness of 4 adds 2 all around.
            const double half = line->thickness / 2;
            box.adjust(-half, -half, half, half);
        }
        all = all.united(box);
    }
    m_data->bounds = all;
    return all;
}

bool Graphics::isEmpty() const
{
    // A fill that was begun but never drawn into does not count.
    return std::all_of(
        m_data->layers.begin(), m_data->layers.end(), [](const Layer& layer) { return layer.path.isEmpty(); });
}

bool Graphics::contains(QPointF point) const
{
    // The box rules out most points before the costly stroking. Its margin leaves room for thin
    // lines, which are widened below.
    return bounds().adjusted(-thinnest, -thinnest, thinnest, thinnest).contains(point)
        && std::any_of(m_data->layers.begin(), m_data->layers.end(), [point](const Layer& layer) {
               const auto* line = std::get_if<Line>(&layer.style);
               if (!line)
                   return layer.path.contains(point);
               QPen pen = penOf(*line, {});
               // A line of 0.2 is hit as if it were 1 wide.
               pen.setWidthF(std::max(line->thickness, thinnest));
               return QPainterPathStroker(pen).createStroke(layer.path).contains(point);
           });
}

quint64 Graphics::version() const
{
    // Drawing into a bitmap changes the picture without touching a layer, so its version counts
    // too. It is shifted by 24 bits to keep its steps apart from the drawing's own, which are 1
    // each.
    quint64 version = m_data->version;
    for (const Layer& layer : m_data->layers)
        if (const auto* texture = std::get_if<Texture>(&layer.style))
            version += texture->bitmap->version() << 24;
    return version;
}

void Graphics::paint(Canvas& canvas) const
{
    for (const Layer& layer : m_data->layers) {
        if (layer.path.isEmpty())
            continue;
        if (const auto* line = std::get_if<Line>(&layer.style)) {
            canvas.stroke(layer.path, penOf(*line, canvas.shown(line->colour, line->alpha)));
        } else if (const auto* solid = std::get_if<Solid>(&layer.style)) {
            // A fill of alpha 0 stays in the list for contains() and bounds(), but needs no
            // painting.
            if (solid->alpha > 0)
                canvas.fill(layer.path, canvas.shown(solid->colour, solid->alpha));
        } else if (const auto* gradient = std::get_if<Gradient>(&layer.style)) {
            canvas.fill(layer.path, brushOf(canvas, *gradient));
        } else if (const auto* texture = std::get_if<Texture>(&layer.style)) {
            const QBrush brush = brushOf(canvas, *texture, layer.path.boundingRect());
            // Colours get their opacity from shown(); a picture gets it from the painter, which
            // must be back at 1 for the layers that follow.
            canvas.painter().setOpacity(canvas.pictureOpacity());
            canvas.fill(layer.path, brush, texture->smooth);
            canvas.painter().setOpacity(1);
        }
    }
}
