#include "platform/simulator/Window.h"

#include "platform/Application.h"
#include "platform/Stage.h"
#include "platform/simulator/Finger.h"
#include "platform/simulator/Simulator.h"

#include <QMouseEvent>
#include <QPainter>

namespace {
constexpr double eighthsOfADegreeInALine = 40;
constexpr int secondFinger = 2;
}

Window::Window(Simulator& simulator)
    : m_simulator(simulator)
    , m_stage(simulator.stage())
{
    setTitle(QStringLiteral("Messenger"));
    resizePixels(m_stage.size());
}

void Window::resizePixels(QSize pixels) { resize((QSizeF(pixels) / devicePixelRatio()).toSize()); }

void Window::update(const QRegion& pixels)
{
    if (pixels.isEmpty())
        return;
    if (devicePixelRatio() == 1)
        QRasterWindow::update(pixels);
    else
        requestUpdate();
}

void Window::paintEvent(QPaintEvent* event)
{
    QPainter painter(this);
    painter.scale(1 / devicePixelRatio(), 1 / devicePixelRatio());
    if (devicePixelRatio() == 1)
        for (const QRect& box : event->region())
            painter.drawImage(box, m_stage.image(), box);
    else
        painter.drawImage(0, 0, m_stage.image());
    m_simulator.paintKeyboard(painter);
}

void Window::resizeEvent(QResizeEvent* event)
{
    Application::guarded([&] { m_stage.resize((QSizeF(event->size()) * devicePixelRatio()).toSize()); });
}

bool Window::event(QEvent* event)
{
    if (event->type() != QEvent::Close)
        return QRasterWindow::event(event);
    Application::exit();
    return true;
}

void Window::mousePressEvent(QMouseEvent* event)
{
    if (event->button() == Qt::LeftButton)
        Finger::press(m_stage, pixel(event->position()));
}

void Window::mouseMoveEvent(QMouseEvent* event) { Finger::move(m_stage, pixel(event->position())); }

void Window::mouseReleaseEvent(QMouseEvent* event)
{
    if (event->button() == Qt::LeftButton)
        Finger::release(m_stage, pixel(event->position()));
}

void Window::wheelEvent(QWheelEvent* event)
{
    m_stage.wheel(pixel(event->position()), event->angleDelta().y() / eighthsOfADegreeInALine);
}

void Window::touchEvent(QTouchEvent* event)
{
    for (const QEventPoint& finger : event->points()) {
        const QPointF point = pixel(finger.position());
        const bool ends = finger.state() == QEventPoint::Released || event->type() == QEvent::TouchCancel;
        const bool begins = finger.state() == QEventPoint::Pressed;
        if (begins && m_firstFinger < 0)
            m_firstFinger = finger.id();
        if (finger.id() == m_firstFinger) {
            (ends ? Finger::release : begins ? Finger::press : Finger::move)(m_stage, point);
            if (ends)
                m_firstFinger = -1;
        } else {
            m_stage.touch(ends ? PointerKind::TouchEnd
                    : begins   ? PointerKind::TouchBegin
                               : PointerKind::TouchMove,
                secondFinger + finger.id(), point);
        }
    }
}

void Window::keyPressEvent(QKeyEvent* event)
{
    const bool back = event->key() == Qt::Key_Left && event->modifiers() == Qt::AltModifier;
    m_stage.type(back ? int(Qt::Key_Back) : event->key(), int(event->modifiers()), event->text());
}
