#pragma once

#include "platform/Colour.h"
#include "platform/Matrix.h"
#include "platform/PathPen.h"

#include <memory>
#include <vector>

class Canvas;
class Pixels;

// The vector drawing of an object. Outlines drawn within one fill are filled together by the even-odd rule;
// open ones close by themselves. A corner value is the width and height of the corner's ellipse: the visible
// radius is half of it.
class Graphics : public PathPen {
public:
    Graphics();
    ~Graphics() override;

    void clear();

    void lineStyle(double thickness, Rgb colour, double alpha = 1);
    void noLine();

    void beginFill(Rgb colour, double alpha = 1);
    struct GradientStop {
        Rgb colour = 0;
        double alpha = 1;
        double ratio = 0; // 0..1
    };
    // Along the line from one point to the other.
    void beginLinearFill(QPointF from, QPointF to, std::vector<GradientStop> stops);
    void beginRadialFill(QPointF centre, double radius, std::vector<GradientStop> stops);
    // Repeated both ways, or its edge pixels go on beyond it.
    void beginBitmapFill(
        std::shared_ptr<Pixels> bitmap, const Matrix& matrix = {}, bool repeat = true, bool smooth = false);
    void endFill();

    void moveTo(double x, double y) override;
    void lineTo(double x, double y) override;
    void curveTo(double controlX, double controlY, double x, double y) override;
    void drawRect(double x, double y, double width, double height);
    // A fill of its own.
    void fillRect(double x, double y, double width, double height, Rgb colour, double alpha = 1);
    void drawRoundRect(double x, double y, double width, double height, double corner);
    void drawRoundRect(double x, double y, double width, double height, double cornerWidth, double cornerHeight);
    void drawCircle(double x, double y, double radius);
    void drawEllipse(double x, double y, double width, double height);

    // Around everything drawn, lines included, also fills that cannot be seen.
    QRectF bounds() const;
    bool isEmpty() const;
    // Whether a fill (also one of alpha 0) or a line lies under the point.
    bool contains(QPointF point) const;
    quint64 version() const;

    void paint(Canvas& canvas) const;

private:
    struct Data;
    std::unique_ptr<Data> m_data;
};
