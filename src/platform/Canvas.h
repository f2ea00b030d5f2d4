#pragma once

#include "platform/Colour.h"
#include "platform/Matrix.h"
#include "platform/Pixels.h"

class QBrush;
class QColor;
class QPainter;
class QPainterPath;
class QPen;

// What objects paint on: a painter that knows place and colours of the object painted. All coordinates are the
// object's own.
class Canvas {
public:
    explicit Canvas(QPainter& painter);

    void setMatrix(const Matrix& ownToTarget);
    const Matrix& matrix() const { return m_matrix; }
    // Saturation comes first, then the transform, then alpha.
    void setColour(const ColourTransform& colour, double alpha = 1, double saturation = 1);
    void setQuality(Quality quality);
    // Whether colours come out otherwise than they are, apart from alpha.
    bool recolours() const;
    double opacity() const; // what remains of alpha without that
    double pictureOpacity() const { return recolours() ? 1 : opacity(); }
    QRectF visibleBox() const; // what of the object's space lies on the target, and within the painter's clip

    void fill(const QPainterPath& path, const QBrush& brush, bool smooth = false);
    void stroke(const QPainterPath& path, const QPen& pen);
    // At the origin; a freed bitmap draws nothing. Its texts are seen.
    void drawPixels(const Pixels& pixels, bool smooth);

    // How a colour of the object comes out; brushes, pens and texts are made of such colours.
    QColor shown(Rgb colour, double alpha = 1) const;
    // The same for a whole bitmap but for pictureOpacity(), kept for the next time. Smoothing looks at four pixels
    // only, so what is to be drawn much smaller comes halved a few times.
    QImage shown(const Pixels& pixels, double scale = 1) const;

    // Where the texts go that are painted from now on, in the target's coordinates.
    void collect(std::vector<SeenText>* texts) { m_texts = texts; }
    void addText(const SeenText& text);

    QPainter& painter() { return m_painter; }

private:
    QPainter& m_painter;
    Matrix m_matrix {};
    ColourTransform m_colour {};
    double m_saturation = 1;
    std::vector<SeenText>* m_texts = nullptr;
};
