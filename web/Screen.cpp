/*
 * Sends the app what the widgets show, and hands its touches, wheel turns and keys to them. A
 * paint request starts a 16 ms timer that ends in a picture of the changed part; a picture that
 * differs starts a 100 ms timer that reads the texts and whether typing is possible. What was sent
 * last is kept, so that only changes go out. A third timer holds keys back for 150 ms after a
 * touch.
 */
#include "Screen.h"

#include "Texts.h"
#include "Wire.h"

#include <QApplication>
#include <QClipboard>
#include <QPainter>
#include <QWebEngineScript>
#include <QWebEngineView>
#include <QWheelEvent>
#include <QtTest>

namespace {
constexpr int pictureTime = 16; // milliseconds
constexpr int textTime = 100;
constexpr int tapTime = 150;
constexpr double fontSize = 14;
// Qt counts a wheel's turn in eighths of a degree, and a usual notch is 120 of them: three lines
// make one notch.
constexpr double eighthsOfADegreeInALine = 40;

// Around all pixels that differ.
QRect difference(const QImage& a, const QImage& b)
{
    // Also so for the first picture, which is compared with an empty image: all of it is sent.
    if (a.size() != b.size())
        return a.rect();
    const auto row = [](const QImage& image, int y) { return reinterpret_cast<const QRgb*>(image.constScanLine(y)); };
    const auto isSame = [&](int y) { return std::equal(row(a, y), row(a, y) + a.width(), row(b, y)); };
    int top = 0;
    int bottom = a.height() - 1;
    while (top <= bottom && isSame(top))
        ++top;
    while (bottom > top && isSame(bottom))
        --bottom;
    // With no differing row, top has run past bottom, and the empty rectangle tells sendPicture to
    // send nothing.
    if (top > bottom)
        return {};
    int left = a.width();
    int right = -1;
    for (int y = top; y <= bottom; ++y) {
        const QRgb* one = row(a, y);
        const QRgb* other = row(b, y);
        // The bounds only ever widen: once a row differs at column 10, later rows are searched on
        // this side only in columns 0 to 9.
        for (int x = 0; x < left; ++x)
            if (one[x] != other[x])
                left = x;
        for (int x = a.width() - 1; x > right; --x)
            if (one[x] != other[x])
                right = x;
    }
    // Both corners belong to the rectangle: columns 3 to 5 give a width of 3.
    return {QPoint(left, top), QPoint(right, bottom)};
}
}

Screen::Screen(QWebEngineView& view, Wire& wire)
    : m_view(view)
    , m_wire(wire)
    , m_finger(QTest::createTouchDevice())
{
    m_pictureTimer.setSingleShot(true);
    m_pictureTimer.setInterval(pictureTime);
    m_pictureTimer.callOnTimeout(this, &Screen::sendPicture);
    m_textTimer.setSingleShot(true);
    m_textTimer.setInterval(textTime);
    m_textTimer.callOnTimeout(this, &Screen::readTexts);
    m_keyTimer.setSingleShot(true);
    m_keyTimer.setInterval(tapTime);
    m_keyTimer.callOnTimeout(this, &Screen::strikeKeys);
    connect(QApplication::clipboard(), &QClipboard::dataChanged, this, &Screen::tellCopied);
    qApp->installEventFilter(this);
}

void Screen::resize(QSize size, double zoom)
{
    m_view.page()->setZoomFactor(zoom);
    m_view.resize(size);
    // Of the questions that the engine asks in boxes of its own.
    QFont font = QApplication::font();
    font.setPixelSize(int(fontSize * zoom));
    QApplication::setFont(font);
}

// Whatever is drawn anew, menus and questions included, asks for it by this event.
bool Screen::eventFilter(QObject* object, QEvent* event)
{
    const bool changes = event->type() == QEvent::UpdateRequest || event->type() == QEvent::Hide;
    // A running timer is not started again, or a steady animation would put the picture off for
    // ever.
    if (changes && object->isWidgetType() && !m_pictureTimer.isActive())
        m_pictureTimer.start();
    return false;
}

QPoint Screen::placeOf(const QWidget& window) const
{
    const QPoint wanted = m_view.mapFromGlobal(window.mapToGlobal(QPoint()));
    const QSize room = m_view.size() - window.size();
    // In a view 400 wide, a menu 150 wide that wants to stand at 300 is moved to 250. One wider
    // than the view starts at 0. For the view itself this gives 0, 0.
    return {std::max(0, std::min(wanted.x(), room.width())), std::max(0, std::min(wanted.y(), room.height()))};
}

QImage Screen::picture() const
{
    QImage image(m_view.size(), QImage::Format_RGB32);
    image.fill(Qt::white);
    QPainter painter(&image);
    painter.drawPixmap(0, 0, m_view.grab());
    for (QWidget* widget : QApplication::topLevelWidgets())
        if (widget != &m_view && widget->isVisible())
            painter.drawPixmap(placeOf(*widget), widget->grab());
    return image;
}

void Screen::sendPicture()
{
    const QImage now = picture();
    const QRect changed = difference(now, m_sent);
    m_sent = now;
    if (changed.isEmpty())
        return;
    // The copy's rows lie together, four bytes a pixel, so 10 by 5 pixels are 200 bytes. The byte
    // array below only points into it, so it must live until say returns.
    const QImage part = now.copy(changed);
    m_wire.say({{"event", "picture"}, {"x", changed.x()}, {"y", changed.y()}, {"width", changed.width()},
                   {"height", changed.height()}, {"fullWidth", now.width()}, {"fullHeight", now.height()}},
        QByteArray::fromRawData(reinterpret_cast<const char*>(part.constBits()), part.sizeInBytes()));
    if (!m_textTimer.isActive())
        m_textTimer.start();
}

void Screen::readTexts()
{
    const QWidget* focus = QApplication::focusWidget();
    const bool isTyping = focus && focus->inputMethodQuery(Qt::ImEnabled).toBool();
    if (std::exchange(m_isTyping, isTyping) != isTyping)
        m_wire.say({{"event", "typing"}, {"on", isTyping}});
    // The page stands still while it asks something.
    if (const QWidget* question = QApplication::activeModalWidget())
        return sendTexts(Texts::of(*question, placeOf(*question)));
    // The answer comes later, through the callback. In a world of its own the script does not meet
    // the variables of the page's scripts.
    m_view.page()->runJavaScript(Texts::script(), QWebEngineScript::ApplicationWorld,
        [this](const QVariant& texts) { sendTexts(QJsonArray::fromVariantList(texts.toList())); });
}

void Screen::sendTexts(const QJsonArray& texts)
{
    if (std::exchange(m_sentTexts, texts) != texts)
        m_wire.say({{"event", "texts"}, {"texts", texts}});
}

void Screen::touch(QEventPoint::State state, QPoint point)
{
    // A menu lies over a question, and a question over the page, so the topmost gets the touch.
    QWidget* target = QApplication::activePopupWidget();
    if (!target)
        target = QApplication::activeModalWidget();
    if (!target)
        target = &m_view;
    // Must use the same place as the picture does: a touch at 300, 200 on a menu drawn at 250, 180
    // is at 50, 20 in it.
    const QPoint own = point - placeOf(*target);
    // The engine only heeds touches that come the way of real ones, and Qt lets no other module make such.
    auto touch = QTest::touchEvent(target, m_finger, false);
    if (state == QEventPoint::Pressed)
        touch.press(0, own, target);
    else if (state == QEventPoint::Released)
        touch.release(0, own, target);
    else
        touch.move(0, own, target);
    touch.commit(false);
    // Starts the time anew with each press, move and release, so keys wait until 150 ms after the
    // last of them.
    m_keyTimer.start();
}

void Screen::turnWheel(QPointF point, double lines)
{
    QWheelEvent event(point, m_view.mapToGlobal(point), {}, {0, int(lines * eighthsOfADegreeInALine)}, Qt::NoButton,
        Qt::NoModifier, Qt::NoScrollPhase, false);
    QApplication::sendEvent(m_view.focusProxy(), &event);
}

// A tap moves the focus only after the page has heard of it, and keys must not overtake it.
void Screen::type(const Key& key)
{
    m_keys.push_back(key);
    if (!m_keyTimer.isActive())
        strikeKeys();
}

void Screen::strikeKeys()
{
    // The list is emptied first, so a key that arrives while these are being delivered goes into a
    // new one and leaves this loop alone.
    for (const Key& key : std::exchange(m_keys, {})) {
        // Looked up for each key, since the one before may have closed a menu or moved the focus.
        QWidget* target = QApplication::activePopupWidget();
        if (!target)
            target = QApplication::focusWidget();
        if (!key.clipboard.isNull()) {
            // The change is reported while the text is being set; the flag keeps tellCopied from
            // sending the app its own text. The clipboard must be filled before the key that
            // pastes it.
            m_isClipboardOfApp = true;
            QApplication::clipboard()->setText(key.clipboard);
            m_isClipboardOfApp = false;
        }
        for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease}) {
            QKeyEvent event(type, key.code, key.modifiers, key.text);
            if (target)
                QApplication::sendEvent(target, &event);
        }
    }
}

void Screen::tellCopied()
{
    if (!m_isClipboardOfApp)
        m_wire.say({{"event", "copied"}, {"text", QApplication::clipboard()->text()}});
}
