#pragma once

#include <QRasterWindow>

#include <functional>

class Stage;

// Shows the stage pixel by pixel, also where the desktop scales its windows, and hands it the user's input. The
// keyboard of the system writes into the field that has the stage's focus, and comes and goes with it.
class Window : public QRasterWindow {
public:
    // The painter draws over the stage.
    Window(Stage& stage, std::function<void(QPainter&)> paintOver);

    // Once a tick.
    void update(const QRegion& pixels);
    void requestUpdate() { QRasterWindow::update(); }
    void resizePixels(QSize pixels);
    // Less than 1 for a phone with more pixels than the screen; the stage keeps its size.
    void setZoom(double zoom);

protected:
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    bool event(QEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void touchEvent(QTouchEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

private:
    // The stage's pixels in one unit of the window.
    double ratio() const { return devicePixelRatio() / m_zoom; }
    QSize sizeFor(QSize pixels) const { return (QSizeF(pixels) / ratio()).toSize(); }
    QPointF pixel(QPointF point) const { return point * ratio(); }
    QVariant answer(Qt::InputMethodQuery query) const;
    void followFocus();
    void onReleased();

    Stage& m_stage;
    std::function<void(QPainter&)> m_paintOver;
    double m_zoom = 1;
    bool m_keyboardIsOpen = false;
    double m_lines = 0; // of the wheel, less than one
};
