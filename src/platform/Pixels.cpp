/*
 * Keeps a bitmap in a QImage of one of two 32-bit formats, premultiplied ARGB or opaque RGB, with
 * a list of the texts seen in it. Colours come in and go out unpremultiplied, so pixel(),
 * setPixel(), fill() and transform() convert on the way. They and the drawing methods write
 * through edit(), which gives the bitmap a new version. Drawing gathers texts and hands them to
 * addTexts(), while fill() and copyPixels() drop the texts they cover.
 */
#include "platform/Pixels.h"

#include "platform/Canvas.h"
#include "platform/DisplayList.h"
#include "platform/Node.h"
#include "platform/Stage.h"
#include "platform/pictureFormat.h"

#include <QBuffer>
#include <QImageReader>
#include <QPainter>
#include <cstring>

namespace {
// Little compression: a photo takes a fifth of the time, for a file a fifth larger.
constexpr int fastPng = 89;

// Counts for all bitmaps together, so a number given to one content is not given to another.
quint64 lastVersion = 0;

QImage::Format formatFor(bool transparent)
{
    // Both take 32 bits a pixel, so rows can be read as Argb. RGB32 wants 0xFF in its top byte,
    // which is why opaque values are or-ed with 0xFF000000.
    return transparent ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32;
}

// Clamps before it rounds, so that the cast to quint8 cannot wrap: 300 gives 255, -20 gives 0 and
// 127.5 gives 128.
int limited(double value) { return int(std::clamp(value, 0.0, 255.0) + 0.5); }

// What a channel's value becomes, for all of its 256 values.
std::array<quint8, 256> channelTable(double multiplier, double offset)
{
    std::array<quint8, 256> table {};
    for (int value = 0; value < 256; ++value)
        table[size_t(value)] = quint8(limited(value * multiplier + offset));
    return table;
}

// The middle of the text decides. Of a text 100 wide, a box over its full height and its left 60
// covers it; one over its left 40 does not.
bool isCovered(const SeenText& seen, const QRectF& box) { return box.contains(seen.box.center()); }

void prepare(QPainter& painter, const Pixels::Drawing& drawing)
{
    // Set while the painter has no matrix yet, so the clip counts in the bitmap's own pixels.
    if (drawing.clip)
        painter.setClipRect(*drawing.clip);
}

Quality qualityOf(const Pixels::Drawing& drawing)
{
    if (drawing.quality)
        return *drawing.quality;
    return Stage::current() ? Stage::current()->quality() : Quality::High;
}
}

// A width or height below 1 becomes 1. A bitmap born free still reports its size, and its version
// stays 0.
Pixels::Pixels(int width, int height, bool transparent, Argb fill)
    : m_width(std::max(1, width))
    , m_height(std::max(1, height))
    , m_transparent(transparent)
{
    auto image = std::make_unique<QImage>(m_width, m_height, formatFor(transparent));
    // Beyond what memory holds the bitmap is born free.
    if (image->isNull())
        return;
    image->fill(transparent ? qPremultiply(fill) : fill | 0xFF000000);
    m_image = std::move(image);
    m_version = ++lastVersion;
}

Pixels::Pixels(QImage image)
    : m_width(std::max(1, image.width()))
    , m_height(std::max(1, image.height()))
    , m_transparent(image.hasAlphaChannel())
{
    if (image.isNull())
        return;
    // A picture may come in another layout, such as one byte a pixel with a palette; the row loops
    // below need Argb values.
    image.convertTo(formatFor(m_transparent));
    m_image = std::make_unique<QImage>(std::move(image));
    m_version = ++lastVersion;
}

Pixels::~Pixels() = default;

void Pixels::free()
{
    // The size stays, so width() and rect() still answer for a freed bitmap.
    m_image.reset();
    m_texts.clear();
    m_version = ++lastVersion;
}

void Pixels::adopt(Pixels& source)
{
    m_image = std::move(source.m_image);
    m_texts = std::move(source.m_texts);
    m_width = source.m_width;
    m_height = source.m_height;
    m_transparent = source.m_transparent;
    m_version = ++lastVersion;
    // The pixels have moved already. This empties the moved-from texts for certain and gives the
    // source a new version as well.
    source.free();
}

const QImage& Pixels::image() const
{
    static const QImage none;
    return m_image ? *m_image : none;
}

QImage& Pixels::edit()
{
    static QImage none;
    // Emptied on each call, so whatever a caller did to the image it got for a freed bitmap does
    // not reach the next one.
    if (!m_image)
        return none = {};
    m_version = ++lastVersion;
    return *m_image;
}

Argb Pixels::pixel(int x, int y) const
{
    if (isFree() || !rect().contains(x, y))
        return 0;
    // QImage::pixel() gives the stored value, still premultiplied: half-transparent red is kept as
    // 0x80800000 and goes out as 0x80FF0000.
    const Argb value = m_image->pixel(x, y);
    return m_transparent ? qUnpremultiply(value) : value;
}

void Pixels::setPixel(int x, int y, Argb colour)
{
    if (!isFree() && rect().contains(x, y))
        edit().setPixel(x, y, m_transparent ? qPremultiply(colour) : colour | 0xFF000000);
}

void Pixels::fill(const QRect& box, Argb colour)
{
    const QRect inside = box & rect();
    if (isFree() || inside.isEmpty())
        return;
    // Asked for only now: a box that misses the bitmap leaves the version as it was.
    QImage& image = edit();
    const Argb value = m_transparent ? qPremultiply(colour) : colour | 0xFF000000;
    if (inside == rect())
        image.fill(value); // many times faster
    else
        for (int y = inside.top(); y <= inside.bottom(); ++y)
            std::fill_n(reinterpret_cast<Argb*>(image.scanLine(y)) + inside.left(), inside.width(), value);
    std::erase_if(m_texts, [&](const SeenText& seen) { return isCovered(seen, inside); });
}

void Pixels::copyPixels(const Pixels& source, const QRect& from, QPoint to)
{
    const QPoint shift = to - from.topLeft();
    // Clipped in the source first, then in the target. Copying from x = -5, width 20, to x = 0
    // shifts by 5: source columns 0 to 14 land on 5 to 19, and 0 to 4 are left alone.
    const QRect target = (from & source.rect()).translated(shift) & rect();
    if (isFree() || source.isFree() || target.isEmpty())
        return;
    // Of its own pixels a copy is moved, since the two boxes may overlap.
    const QImage pixels = &source == this ? source.image().copy() : source.image();
    QImage& image = edit();
    // Raising the alpha of a premultiplied colour to 255 makes it look as if drawn on black. The
    // other way round needs nothing, since an opaque source has 0xFF in its top bytes.
    const bool opaque = !m_transparent && source.m_transparent;
    for (int y = target.top(); y <= target.bottom(); ++y) {
        auto* row = reinterpret_cast<Argb*>(image.scanLine(y)) + target.left();
        const auto* other
            = reinterpret_cast<const Argb*>(pixels.constScanLine(y - shift.y())) + target.left() - shift.x();
        std::memcpy(row, other, size_t(target.width()) * sizeof(Argb));
        if (opaque)
            std::for_each(row, row + target.width(), [](Argb& value) { value |= 0xFF000000; });
    }

    // Gathered before the old ones are dropped: in scroll() the source is this bitmap, and a text
    // would be lost before it could move.
    std::vector<SeenText> copied;
    for (const SeenText& seen : source.m_texts)
        if (isCovered(seen, QRectF(target.translated(-shift))))
            copied.push_back({seen.text, seen.box.translated(shift), seen.whole.translated(shift)});
    std::erase_if(m_texts, [&](const SeenText& seen) { return isCovered(seen, target); });
    addTexts(copied);
}

void Pixels::scroll(int dx, int dy) { copyPixels(*this, rect(), {dx, dy}); }

void Pixels::transform(const QRect& box, const ColourTransform& colour)
{
    const QRect inside = box & rect();
    if (isFree() || inside.isEmpty() || colour.isIdentity())
        return;
    // Four tables of 256 entries replace the floating-point work for each pixel.
    const auto red = channelTable(colour.red, colour.redOffset);
    const auto green = channelTable(colour.green, colour.greenOffset);
    const auto blue = channelTable(colour.blue, colour.blueOffset);
    const auto alpha = channelTable(colour.alpha, colour.alphaOffset);
    const auto transformed = [&](Argb value) {
        const Argb old = m_transparent ? qUnpremultiply(value) : value;
        const Argb now = qRgba(
            red[size_t(qRed(old))], green[size_t(qGreen(old))], blue[size_t(qBlue(old))], alpha[size_t(qAlpha(old))]);
        return m_transparent ? qPremultiply(now) : now | 0xFF000000;
    };
    // Most pixels are like the one before them.
    Argb before = 0;
    // Worked out for 0 in advance, since a box may begin with a pixel of 0, which the loop takes
    // for a repeated one.
    Argb after = transformed(before);
    QImage& image = edit();
    for (int y = inside.top(); y <= inside.bottom(); ++y) {
        auto* row = reinterpret_cast<Argb*>(image.scanLine(y)) + inside.left();
        for (Argb* value = row; value != row + inside.width(); ++value) {
            if (*value != before) {
                before = *value;
                after = transformed(before);
            }
            *value = after;
        }
    }
}

void Pixels::cutOut(const Pixels& shape, QPoint at)
{
    if (isFree() || shape.isFree())
        return;
    // An opaque bitmap gains an alpha channel here. Flag and format have to change together,
    // because the other methods choose their conversion by the flag.
    m_transparent = true;
    QImage& image = edit();
    image.convertTo(formatFor(true));
    {
        // The braces end this painter before fill() writes to the same image.
        QPainter painter(&image);
        painter.setCompositionMode(QPainter::CompositionMode_DestinationIn);
        painter.drawImage(at, shape.image());
    }
    // The painter leaves alone what the shape does not reach. With a shape 50 wide at x = 10 in a
    // bitmap 100 wide, columns 0 to 9 and 60 to 99 are cleared here, along with their texts.
    for (const QRect& outside : QRegion(rect()) - shape.rect().translated(at))
        fill(outside, 0);
}

void Pixels::draw(const Node& node, const Drawing& drawing)
{
    if (isFree())
        return;
    QPainter painter(&edit());
    prepare(painter, drawing);
    DisplayList list;
    list.state = {.matrix = drawing.matrix, .colour = drawing.colour};
    node.listInside(list);
    std::vector<SeenText> texts;
    // The list takes whole pixels, so a clip from 0.5 to 9.5 is widened to 0 to 10; the painter
    // keeps the exact one.
    list.paint(painter, qualityOf(drawing), drawing.clip ? drawing.clip->toAlignedRect() : rect(), &texts);
    addTexts(texts);
}

void Pixels::draw(const Pixels& source, const Drawing& drawing)
{
    if (isFree() || source.isFree())
        return;
    QPainter painter(&edit());
    prepare(painter, drawing);
    Canvas canvas(painter);
    canvas.setQuality(qualityOf(drawing));
    canvas.setMatrix(drawing.matrix);
    canvas.setColour(drawing.colour);
    // Gathered apart from m_texts, so that addTexts() can cut the boxes at the bitmap's edges and
    // leave out what lies beyond.
    std::vector<SeenText> texts;
    canvas.collect(&texts);
    canvas.drawPixels(source, drawing.smooth);
    addTexts(texts);
}

QRect Pixels::visibleBox() const
{
    if (isFree())
        return {};
    if (!m_transparent)
        return rect();
    int left = m_width;
    int right = -1;
    int top = -1;
    int bottom = -1;
    for (int y = 0; y < m_height; ++y) {
        const auto* row = reinterpret_cast<const Argb*>(m_image->constScanLine(y));
        int first = 0;
        while (first < m_width && row[first] >> 24 == 0)
            ++first;
        if (first == m_width)
            continue;
        int last = m_width - 1;
        // Looks only to the right of what is known. With right at 80, a row that ends at 60 is
        // searched down to 80 and no further, since it cannot widen the box.
        while (last > right && row[last] >> 24 == 0)
            --last;
        left = std::min(left, first);
        right = std::max(right, last);
        top = top < 0 ? y : top;
        bottom = y;
    }
    // QRect counts both corners as inside, so a single pixel at (3, 4) gives a box of 1 x 1.
    return bottom < 0 ? QRect() : QRect(QPoint(left, top), QPoint(right, bottom));
}

std::array<std::array<int, 256>, 4> Pixels::histogram() const
{
    std::array<std::array<int, 256>, 4> counts {};
    // A freed bitmap skips the loop and gives zeros; otherwise each of the four rows of counts
    // adds up to width times height.
    for (int y = 0; !isFree() && y < m_height; ++y) {
        const auto* row = reinterpret_cast<const Argb*>(m_image->constScanLine(y));
        for (const Argb* value = row; value != row + m_width; ++value) {
            ++counts[0][size_t(qRed(*value))];
            ++counts[1][size_t(qGreen(*value))];
            ++counts[2][size_t(qBlue(*value))];
            ++counts[3][size_t(qAlpha(*value))];
        }
    }
    return counts;
}

QByteArray Pixels::toPng() const
{
    QByteArray bytes;
    QBuffer buffer(&bytes);
    buffer.open(QIODevice::WriteOnly);
    // For a freed bitmap image() is a null QImage, which save() refuses, so the bytes stay empty.
    image().save(&buffer, "PNG", fastPng);
    return bytes;
}

QByteArray Pixels::toJpeg(int quality) const
{
    QByteArray bytes;
    if (isFree())
        return bytes;
    QImage ground(m_width, m_height, QImage::Format_RGB32);
    ground.fill(Qt::white);
    // The painter is a temporary and ends with this statement, before the ground is saved.
    QPainter(&ground).drawImage(0, 0, *m_image);
    QBuffer buffer(&bytes);
    buffer.open(QIODevice::WriteOnly);
    ground.save(&buffer, "JPEG", quality);
    return bytes;
}

std::shared_ptr<Pixels> Pixels::decode(const QByteArray& bytes)
{
    QBuffer buffer;
    buffer.setData(bytes);
    buffer.open(QIODevice::ReadOnly);
    const QByteArray format = pictureFormat(buffer);
    if (format.isEmpty())
        return nullptr;
    QImage image = QImageReader(&buffer, format).read();
    // A picture whose format was recognised can still be broken further on; that gives null too.
    return image.isNull() ? nullptr : make<Pixels>(std::move(image));
}

void Pixels::addTexts(const std::vector<SeenText>& texts)
{
    // A box from -20 to 30 is kept as 0 to 30, while whole still says -20 to 30. A text entirely
    // outside is left out.
    for (const SeenText& seen : texts)
        if (const QRectF inside = seen.box & QRectF(rect()); !isFree() && !seen.text.isEmpty() && !inside.isEmpty())
            m_texts.push_back({seen.text, inside, seen.whole});
}
