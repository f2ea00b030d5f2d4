#pragma once

#include <QRasterWindow>

class Simulator;
class Stage;

// Shows the stage pixel by pixel, also where the desktop scales its windows, and hands it the user's input.
class Window : public QRasterWindow {
public:
    explicit Window(Simulator& simulator);

    void update(const QRegion& pixels);
    void requestUpdate() { QRasterWindow::update(); }
    void resizePixels(QSize pixels);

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
    QPointF pixel(QPointF point) const { return point * devicePixelRatio(); }

    Simulator& m_simulator;
    Stage& m_stage;
    int m_firstFinger = -1;
};
