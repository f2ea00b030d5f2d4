/*
 * Shows the stage in a desktop window and passes the window's input on to it. Each update()
 * follows the focused field with the system's keyboard and asks for painting; paintEvent() then
 * draws the stage's image and lets the given function paint over it. Mouse and touch become
 * fingers, and keys and composed text go to the stage or its focused field. The window has units
 * of its own, so positions and sizes are converted by ratio(), the stage's pixels in one such
 * unit.
 */
#include "platform/simulator/Window.h"

#include "platform/Application.h"
#include "platform/Stage.h"
#include "platform/TextField.h"
#include "platform/simulator/Finger.h"
#include "platform/simulator/Keys.h"

#include <QGuiApplication>
#include <QInputMethod>
#include <QMouseEvent>
#include <QPainter>

namespace {
constexpr double eighthsOfADegreeInALine = 40;
constexpr int firstTouch = Finger::first + 1; // the mouse is a finger, too
}

Window::Window(Stage& stage, std::function<void(QPainter&)> paintOver)
    : m_stage(stage)
    , m_paintOver(std::move(paintOver))
{
    setTitle(QStringLiteral("Messenger"));
    resizePixels(m_stage.size());
}

void Window::resizePixels(QSize pixels) { resize(sizeFor(pixels)); }

void Window::setZoom(double zoom)
{
    m_zoom = zoom;
    resizePixels(m_stage.size());
}

void Window::update(const QRegion& pixels)
{
    // Comes before the early return, because the focus can change without anything being painted.
    followFocus();
    if (pixels.isEmpty())
        return;
    // Only at a ratio of 1 do the stage's pixels match the window's units, so that the region can
    // be used as it is; otherwise the whole window is painted.
    if (ratio() == 1)
        QRasterWindow::update(pixels);
    else
        requestUpdate();
}

void Window::paintEvent(QPaintEvent* event)
{
    QPainter painter(this);
    if (m_zoom < 1)
        painter.drawImage(QRect({}, size()),
            m_stage.image().scaled(size() * devicePixelRatio(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
    // From here on the painter counts in pixels of the stage, which the keyboard's painting relies
    // on. The zoomed picture above is placed in the window's units and must be drawn before.
    painter.scale(1 / ratio(), 1 / ratio());
    if (ratio() == 1)
        for (const QRect& box : event->region())
            painter.drawImage(box, m_stage.image(), box);
    else if (m_zoom == 1)
        painter.drawImage(0, 0, m_stage.image());
    m_paintOver(painter);
}

void Window::resizeEvent(QResizeEvent* event)
{
    // The way back would lose pixels to rounding.
    if (event->size() != sizeFor(m_stage.size()))
        Application::guarded([&] { m_stage.resize((QSizeF(event->size()) * ratio()).toSize()); });
}

bool Window::event(QEvent* event)
{
    const auto field = m_stage.focus();
    switch (event->type()) {
    case QEvent::Close:
        // The base class does not get this event, so the window does not close by itself; the
        // app's exit decides.
        Application::exit();
        return true;
    case QEvent::InputMethod:
        if (field)
            Application::guarded([&] { field->compose(static_cast<QInputMethodEvent&>(*event)); });
        return true;
    // The word that is being written would go with the window's focus.
    case QEvent::FocusAboutToChange:
        if (field)
            Application::guarded([&] { field->settle(); });
        return QRasterWindow::event(event);
    case QEvent::InputMethodQuery: {
        auto& asked = static_cast<QInputMethodQueryEvent&>(*event);
        // The queries are bits of one number. Shifting the highest of the 32 bits out gives 0,
        // which ends the loop.
        for (quint32 query = 1; query != 0; query <<= 1)
            if (asked.queries() & query)
                asked.setValue(Qt::InputMethodQuery(query), answer(Qt::InputMethodQuery(query)));
        return true;
    }
    default:
        return QRasterWindow::event(event);
    }
}

// --- The system's keyboard ---

QVariant Window::answer(Qt::InputMethodQuery query) const
{
    const auto field = m_stage.focus();
    if (!field)
        return query == Qt::ImEnabled ? false : QVariant();
    const QVariant value = field->answer(query);
    if (value.userType() != QMetaType::QRectF)
        return value;
    // The field answers in pixels of the stage, the system asks in the window's units: at a ratio
    // of 2 an x of 200 becomes 100. Other kinds of answer pass unchanged.
    const QRectF box = value.toRectF();
    return QRectF(box.topLeft() / ratio(), box.size() / ratio());
}

void Window::followFocus()
{
    const auto field = m_stage.focus();
    const bool open = field && field->takesKeyboard();
    // Acting only on a change leaves a keyboard closed that the user has sent away, though this
    // runs with every update; onReleased() is the way to get it back.
    if (open == m_keyboardIsOpen)
        return;
    m_keyboardIsOpen = open;
    QGuiApplication::inputMethod()->update(Qt::ImQueryAll);
    QGuiApplication::inputMethod()->setVisible(open);
}

// A tap into the field brings back a keyboard that the user has sent away.
void Window::onReleased()
{
    const auto field = m_stage.focus();
    if (field && field->takesKeyboard() && m_keyboardIsOpen)
        QGuiApplication::inputMethod()->show();
}

// --- The pointer and keys ---

void Window::mousePressEvent(QMouseEvent* event)
{
    if (event->button() == Qt::LeftButton)
        Finger::press(m_stage, pixel(event->position()));
}

void Window::mouseMoveEvent(QMouseEvent* event) { Finger::move(m_stage, pixel(event->position())); }

void Window::mouseReleaseEvent(QMouseEvent* event)
{
    if (event->button() != Qt::LeftButton)
        return;
    Finger::release(m_stage, pixel(event->position()));
    onReleased();
}

// Two fingers on a touchpad tell of much less than a line at a time.
void Window::wheelEvent(QWheelEvent* event)
{
    // A usual notch of a mouse wheel is 120, so 3 lines.
    const double lines = event->angleDelta().y() / eighthsOfADegreeInALine;
    // Small steps add up: four of 10 make one line. A turn in the other direction drops the rest,
    // so 0.75 followed by -0.25 leaves -0.25 and does not have to be worked off first.
    m_lines = lines * m_lines < 0 ? lines : m_lines + lines;
    if (std::abs(m_lines) >= 1)
        m_stage.wheel(pixel(event->position()), std::exchange(m_lines, 0));
}

void Window::touchEvent(QTouchEvent* event)
{
    // It names no fingers.
    if (event->type() == QEvent::TouchCancel)
        return Finger::take(m_stage);
    // Remembered before the points are handled, so that the end of the touch can be told from a
    // touch that goes on.
    const bool wasDown = m_stage.pointerIsDown();
    for (const QEventPoint& finger : event->points()) {
        const bool begins = finger.state() == QEventPoint::Pressed;
        const bool ends = finger.state() == QEventPoint::Released;
        // Points that rest are passed on as moves, too. Touches are numbered from firstTouch, so
        // an id of 0 does not collide with the mouse's finger.
        const auto act = begins ? &Finger::press : ends ? &Finger::release : &Finger::move;
        act(m_stage, pixel(finger.position()), firstTouch + finger.id());
    }
    if (wasDown && !m_stage.pointerIsDown())
        onReleased();
}

void Window::keyPressEvent(QKeyEvent* event)
{
    // Alt and the left arrow stand for a phone's back key, which a desktop keyboard may lack.
    const bool back = event->key() == Qt::Key_Left && event->modifiers() == Qt::AltModifier;
    m_stage.type(
        back ? int(Qt::Key_Back) : event->key(), int(event->modifiers()), Keys::asOnPhone(m_stage, event->text()));
}
