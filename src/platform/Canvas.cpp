/*
 * Paints one object after another through a QPainter, each in its own coordinates. setMatrix() and
 * setColour() come first, as the drawing methods, shown() and addText() rely on them. Bitmaps that
 * need other colours or a smaller size are drawn from copies, which all canvases share in one list
 * with the latest used in front. Texts go along to the list given to collect(), mapped to the
 * target.
 */
#include "platform/Canvas.h"

#include "platform/Application.h"
#include "platform/Stage.h"

#include <QPainter>
#include <QPainterPath>
#include <cmath>
#include <list>

namespace {
// In bytes: 24 << 20 is 25165824, the limit that made() keeps to.
constexpr qint64 mostKept = 24 << 20;

// A bitmap as it was drawn last: with other colours, or halved a few times.
struct Made {
    // The only part of the key that tells one bitmap's content from another's.
    quint64 version = 0;
    ColourTransform colour {};
    double saturation = 1;
    int halvings = 0;
    bool operator==(const Made&) const = default;
};

using MadeImages = std::list<std::pair<Made, QImage>>;

void forgetMade();

MadeImages& madeImages()
{
    // Made once and never destroyed, so forgetMade() finds a list whenever it is called.
    static auto* list = [] {
        Application::onMemoryWarning().add(&forgetMade);
        Application::onDeactivate().add(&forgetMade);
        return new MadeImages;
    }();
    return *list;
}

void forgetMade() { madeImages().clear(); }

// Gives the kept image for the key, or makes it and puts it in front. make() may come back here
// for another key, which is fine because no iterator is held while it runs.
template <class Function> QImage made(const Made& key, Function make)
{
    MadeImages& list = madeImages();
    for (auto it = list.begin(); it != list.end(); ++it) {
        if (it->first == key) {
            list.splice(list.begin(), list, it);
            return it->second;
        }
    }
    list.emplace_front(key, make());
    qint64 size = 0;
    for (auto it = list.begin(); it != list.end(); ++it) {
        size += it->second.sizeInBytes();
        // Drops the image that passes the limit and all older ones: of 10, 10 and 8 MB the third
        // goes. The newest stays even if it is too large alone, since it is returned below.
        if (size > mostKept && it != list.begin()) {
            list.erase(it, list.end());
            break;
        }
    }
    return list.front().second;
}

Rgb saturated(Rgb colour, double saturation)
{
    // Saturation 0 leaves the grey, 1 the colour itself. Pure red at 0 has a grey of 76.245, so
    // each channel becomes 76. The mask takes off the full alpha that qRgb() sets.
    const double grey = 0.299 * qRed(colour) + 0.587 * qGreen(colour) + 0.114 * qBlue(colour);
    const auto channel = [&](int value) { return std::clamp(int(grey + (value - grey) * saturation + 0.5), 0, 255); };
    return qRgb(channel(qRed(colour)), channel(qGreen(colour)), channel(qBlue(colour))) & 0xFFFFFF;
}

QImage saturated(QImage image, double saturation)
{
    // Reads four bytes for each pixel, so the image must have a 32-bit format. It came by value,
    // and scanLine() detaches it from the caller's.
    for (int y = 0; y < image.height(); ++y) {
        auto* row = reinterpret_cast<Argb*>(image.scanLine(y));
        for (Argb* value = row; value != row + image.width(); ++value)
            *value = (*value & 0xFF000000) | saturated(*value, saturation);
    }
    return image;
}

bool isUprightBox(const QPainterPath& path)
{
    if (path.elementCount() != 5)
        return false;
    for (int i = 1; i < 5; ++i) {
        const auto from = path.elementAt(i - 1);
        const auto to = path.elementAt(i);
        if (to.type != QPainterPath::LineToElement || (i % 2 ? from.y != to.y : from.x != to.x))
            return false;
    }
    return path.elementAt(0) == path.elementAt(4);
}
}

Canvas::Canvas(QPainter& painter)
    : m_painter(painter)
{
    setQuality(Quality::High);
    m_painter.setRenderHint(QPainter::TextAntialiasing);
}

void Canvas::setMatrix(const Matrix& ownToTarget)
{
    m_matrix = ownToTarget;
    // Replaces the painter's transform instead of adding to it, so the matrix must lead all the
    // way to the target.
    m_painter.setTransform({m_matrix.a, m_matrix.b, m_matrix.c, m_matrix.d, m_matrix.tx, m_matrix.ty});
}

void Canvas::setColour(const ColourTransform& colour, double alpha, double saturation)
{
    m_colour = colour;
    m_colour.alpha *= alpha;
    // The offset shrinks along with the multiplier, so that `alpha` acts on the finished result.
    m_colour.alphaOffset *= alpha;
    m_saturation = saturation;
}

void Canvas::setQuality(Quality quality) { m_painter.setRenderHint(QPainter::Antialiasing, quality != Quality::Low); }

bool Canvas::recolours() const
{
    // Only the alpha multiplier is let through. An alpha offset counts as recolouring, since a
    // painter's opacity can multiply but not add.
    ColourTransform plain;
    plain.alpha = m_colour.alpha;
    return m_saturation != 1 || m_colour != plain;
}

double Canvas::opacity() const { return std::clamp(m_colour.alpha, 0.0, 1.0); }

QRectF Canvas::visibleBox() const
{
    // An object scaled to nothing has no way back from target to own space, and shows nothing.
    if (!m_matrix.isInvertible())
        return {};
    const QRectF target = m_matrix.inverted().map(QRectF(m_painter.viewport()));
    // The painter gives its clip in own coordinates, under the transform that setMatrix() has set.
    return m_painter.hasClipping() ? target & m_painter.clipBoundingRect() : target;
}

void Canvas::fill(const QPainterPath& path, const QBrush& brush, bool smooth)
{
    m_painter.setRenderHint(QPainter::SmoothPixmapTransform, smooth);
    if (isUprightBox(path)) {
        m_painter.fillRect(path.boundingRect(), brush);
        return;
    }
    m_painter.setPen(Qt::NoPen);
    m_painter.setBrush(brush);
    m_painter.drawPath(path);
}

void Canvas::stroke(const QPainterPath& path, const QPen& pen) { m_painter.strokePath(path, pen); }

void Canvas::drawPixels(const Pixels& pixels, bool smooth)
{
    if (pixels.isFree())
        return;
    if (opacity() <= 0)
        return;
    // A recoloured copy already has alpha in its pixels, so the painter must not apply it again.
    m_painter.setOpacity(pictureOpacity());

    if (m_matrix.a == 1 && m_matrix.d == 1 && m_matrix.b == 0 && m_matrix.c == 0) {
        // On whole pixels, or texts and icons would blur.
        m_painter.resetTransform();
        // Rounds to the nearest pixel: a shift of 10.4 goes to 10, one of 10.6 to 11.
        m_painter.drawImage(
            QPoint(int(std::floor(m_matrix.tx + 0.5)), int(std::floor(m_matrix.ty + 0.5))), shown(pixels));
        // Puts back the transform that was reset, for whatever is drawn next.
        setMatrix(m_matrix);
    } else {
        m_painter.setRenderHint(QPainter::SmoothPixmapTransform, smooth);
        // The target is the full box of the bitmap, so a halved copy is stretched to the same
        // place and size.
        m_painter.drawImage(QRectF(pixels.rect()), shown(pixels, smooth ? m_matrix.growth() : 1));
    }
    // Fills and strokes bring alpha in their own colours and must not be faded by the painter too.
    m_painter.setOpacity(1);

    for (const SeenText& seen : pixels.texts())
        addText(seen);
}

QColor Canvas::shown(Rgb colour, double alpha) const
{
    const Rgb own = m_saturation == 1 ? colour : saturated(colour, m_saturation);
    QColor result(QRgb(m_colour.isIdentity() ? own : m_colour.apply(own)));
    // The offset counts in 0..255, alpha in 0..1, hence the division.
    result.setAlphaF(float(std::clamp(alpha * m_colour.alpha + m_colour.alphaOffset / 255, 0.0, 1.0)));
    return result;
}

QImage Canvas::shown(const Pixels& pixels, double scale) const
{
    const bool recoloured = recolours();
    // Rounds down, so the copy is not smaller than what is drawn: at scale 0.3 a width of 200 is
    // halved once to 100 and drawn at 60. Scales of 1 and more give 0 halvings.
    const int halvings = scale > 0 ? std::clamp(int(std::floor(-std::log2(scale))), 0, 8) : 0;
    if (pixels.isFree() || (!recoloured && halvings == 0))
        return pixels.image();
    // Without recolouring the key holds a plain transform, so a bitmap that merely fades uses the
    // same halved copy at each alpha.
    return made({pixels.version(), recoloured ? m_colour : ColourTransform {}, m_saturation, halvings}, [&] {
        if (halvings > 0) {
            // Scale 1 means no halvings, so this goes one level deep. It yields the full-size
            // picture in its final colours, which then serves other sizes as well.
            const QImage whole = shown(pixels);
            return whole.scaled(std::max(1, whole.width() >> halvings), std::max(1, whole.height() >> halvings),
                Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
        }
        // An opaque bitmap can become see-through as well.
        const QImage own = pixels.image().convertToFormat(QImage::Format_ARGB32_Premultiplied);
        Pixels copy(m_saturation == 1 ? own : saturated(own, m_saturation));
        copy.transform(copy.rect(), m_colour);
        return copy.image();
    });
}

void Canvas::addText(const SeenText& text)
{
    if (!m_texts || m_colour.alpha <= 0)
        return;
    QRectF seen = m_matrix.map(text.box);
    // The clip is in own coordinates and must be mapped like the box before the two can be cut.
    // The whole box is passed on uncut.
    if (m_painter.hasClipping())
        seen &= m_matrix.map(m_painter.clipBoundingRect());
    if (!seen.isEmpty())
        m_texts->push_back({text.text, seen, m_matrix.map(text.whole)});
}
