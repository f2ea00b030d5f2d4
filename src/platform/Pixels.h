#pragma once

#include "platform/Colour.h"
#include "platform/Matrix.h"
#include "platform/Object.h"

#include <QByteArray>
#include <QRect>
#include <QString>
#include <array>
#include <optional>
#include <vector>

class Node;
class QImage;

// How shape edges are drawn; glyphs are always smooth.
enum class Quality { Low, Medium, High, Best };

// A text that can be seen in a bitmap, and where: tests, drive scripts and screen readers find it.
struct SeenText {
    QString text {};
    QRectF box {};
    QRectF whole {}; // larger than the box where an edge cuts it
};

struct PixelsDrawing {
    Matrix matrix {};
    ColourTransform colour {};
    std::optional<QRectF> clip {};
    std::optional<Quality> quality {}; // the stage's unless given
    bool smooth = true;
};

// A bitmap: 32-bit ARGB, at least 1 x 1. Freed explicitly; what happens to a freed one is ignored.
class Pixels : public Object {
public:
    Pixels(int width, int height, bool transparent = true, Argb fill = 0);
    explicit Pixels(QImage image);
    ~Pixels() override;

    int width() const { return m_width; }
    int height() const { return m_height; }
    QRect rect() const { return {0, 0, m_width, m_height}; }
    bool isTransparent() const { return m_transparent; }
    qint64 byteSize() const { return qint64(m_width) * m_height * 4; }

    // Lets go of the pixels. ImageBitmapData counts its holders here.
    virtual void dispose() { free(); }
    bool isFree() const { return !m_image; }

    Argb pixel(int x, int y) const;
    void setPixel(int x, int y, Argb colour);
    void fill(const QRect& box, Argb colour);
    void clear() { fill(rect(), 0); }
    // Replaces colour and alpha (no blending); what falls outside is clipped.
    void copyPixels(const Pixels& source, const QRect& from, QPoint to);
    // Moves the content; what is uncovered keeps its pixels.
    void scroll(int dx, int dy);
    // Multiplier and offset on each channel within the box.
    void transform(const QRect& box, const ColourTransform& colour);

    // Multiplies the alpha by the shape's; nothing stays outside it.
    void cutOut(const Pixels& shape, QPoint at = {});

    using Drawing = PixelsDrawing;
    // Blends the node and its children over the pixels; the node's own place, scale and alpha play no part.
    void draw(const Node& node, const Drawing& drawing = {});
    void draw(const Pixels& source, const Drawing& drawing = {});

    // The smallest box around all pixels whose alpha is not 0; empty without any.
    QRect visibleBox() const;
    // Pixels by value, for red, green, blue (all premultiplied) and alpha.
    std::array<std::array<int, 256>, 4> histogram() const;

    QByteArray toPng() const;
    // Transparent pixels get a white ground.
    QByteArray toJpeg(int quality) const;
    // Null when the bytes are no picture (JPEG, PNG or GIF, told by content).
    static std::shared_ptr<Pixels> decode(const QByteArray& bytes);

    const std::vector<SeenText>& texts() const { return m_texts; }

    // Changes with every change of the pixels.
    quint64 version() const { return m_version; }

    // For the platform layer alone.
    const QImage& image() const;
    QImage& edit();

protected:
    void free();
    // Takes over another's content and size.
    void adopt(Pixels& source);

private:
    void addTexts(const std::vector<SeenText>& texts);

    std::unique_ptr<QImage> m_image;
    int m_width;
    int m_height;
    bool m_transparent;
    quint64 m_version = 0;
    std::vector<SeenText> m_texts {};
};
