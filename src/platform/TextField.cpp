#include "platform/TextField.h"

#include "platform/Application.h"
#include "platform/Canvas.h"
#include "platform/MarkedText.h"
#include "platform/Stage.h"
#include "platform/TextLines.h"
#include "platform/Timer.h"

#include <QPainter>
#include <algorithm>
#include <cmath>

namespace {
constexpr double gutter = 2;
constexpr QChar passwordDot(0x2022);
constexpr qint64 blinkTime = 500;
constexpr Rgb selectionColour = 0xB4D5FE;
// A longer line is laid out only as far as it can be seen.
constexpr int longLine = 1000;
constexpr int firstLook = 256;

bool isAllowed(QChar character, const QString& allowed)
{
    if (allowed.isEmpty())
        return true;
    for (int i = 0; i < allowed.size(); ++i) {
        if (i + 2 < allowed.size() && allowed[i + 1] == QLatin1Char('-')) {
            if (character >= allowed[i] && character <= allowed[i + 2])
                return true;
            i += 2;
        } else if (character == allowed[i]) {
            return true;
        }
    }
    return false;
}

double shareBefore(Align align)
{
    return align == Align::Left ? 0 : align == Align::Center ? 0.5 : 1;
}

double shareBefore(AutoSize autoSize)
{
    return autoSize == AutoSize::Right ? 1 : autoSize == AutoSize::Center ? 0.5 : 0;
}
}

struct TextField::Data {
    QString text {};
    TextFormat format {};
    std::vector<TextSpan> spans {};
    bool multiline = false;
    bool wrap = false;
    AutoSize autoSize = AutoSize::None;
    std::optional<Rgb> background {};
    std::optional<Rgb> border {};
    double width = 100;
    double height = 100;

    Editing editing {};
    int caret = 0;
    int anchor = 0; // the selection's other end
    double scrollX = 0;
    double scrollY = 0;
    bool focused = false;
    bool caretShown = false;
    Timer blink {blinkTime, true};

    Listeners<> change {};
    Listeners<> focusIn {};
    Listeners<> focusOut {};
    Listeners<> enter {};
    Listeners<> scroll {};

    quint64 version = 0;
    mutable std::unique_ptr<TextLines> all {};
    mutable std::unique_ptr<TextLines> start {}; // of a long text, in one line
    mutable int startLength = 0;

    QString displayed() const { return editing.password ? QString(text.size(), passwordDot) : text; }

    void forget()
    {
        all.reset();
        start.reset();
        startLength = 0;
    }

    const TextLines& lines() const
    {
        if (!all && !wrap && start && startLength == text.size())
            all = std::move(start);
        if (!all)
            all = std::make_unique<TextLines>(
                displayed(), format, spans, wrap ? std::optional(width - 2 * gutter) : std::nullopt);
        return *all;
    }

    const TextLines& linesUntil(double x) const
    {
        if (all && !wrap)
            return *all;
        while (!start || (startLength < text.size() && start->count() == 1 && start->width() <= x)) {
            startLength = std::min(int(text.size()), std::max(firstLook, startLength * 2));
            start = std::make_unique<TextLines>(displayed().left(startLength), format, spans);
        }
        return *start;
    }

    // What can be seen; a long line that runs out of the field is cut.
    const TextLines& seen() const
    {
        const bool isCut = !all && text.size() > longLine && autoSize == AutoSize::None && !wrap && scrollX == 0
            && !focused && !text.contains(QLatin1Char('\n')) && !text.contains(QLatin1Char('\r'));
        return isCut ? linesUntil(width) : lines();
    }

    bool followsText() const { return autoSize != AutoSize::None && !wrap; }
    double boxWidth() const { return followsText() ? lines().width() + 2 * gutter : width; }
    double boxHeight() const { return autoSize != AutoSize::None ? lines().height() + 2 * gutter : height; }

    // Where a line begins within the field.
    QPointF originOf(const Line& line) const
    {
        const double rest = std::max(0.0, boxWidth() - 2 * gutter - line.width);
        return {gutter + std::floor(rest * shareBefore(format.align)) - scrollX, gutter + line.y - scrollY};
    }

    QRectF boxOf(const TextLines& in, int line, int from, int to) const
    {
        const Line place = in.line(line);
        const QPointF origin = originOf(place);
        const double left = in.xOf(line, from);
        const double right = in.xOf(line, to);
        return {origin.x() + std::min(left, right), origin.y(), std::abs(right - left), place.height};
    }
};

TextField::TextField()
    : m_data(std::make_unique<Data>())
{
}

TextField::~TextField() = default;

// What is shown has changed. A field that follows its text keeps the edge that it is named for.
void TextField::textChanged()
{
    ++m_data->version;
    m_data->forget();
    const double share = shareBefore(m_data->autoSize);
    if (m_data->followsText() && share > 0) {
        const double now = m_data->boxWidth();
        setX(x() + (m_data->width - now) * share);
        m_data->width = now;
    }
    changed();
}

const QString& TextField::text() const { return m_data->text; }
const TextFormat& TextField::format() const { return m_data->format; }
bool TextField::multiline() const { return m_data->multiline; }
bool TextField::wordWrap() const { return m_data->wrap; }
AutoSize TextField::autoSize() const { return m_data->autoSize; }
const TextField::Editing& TextField::editing() const { return m_data->editing; }
int TextField::caretIndex() const { return m_data->caret; }
int TextField::selectionBegin() const { return std::min(m_data->caret, m_data->anchor); }
int TextField::selectionEnd() const { return std::max(m_data->caret, m_data->anchor); }
double TextField::scrollX() const { return m_data->scrollX; }
double TextField::scrollY() const { return m_data->scrollY; }
bool TextField::hasFocus() const { return m_data->focused; }
quint64 TextField::contentVersion() const { return m_data->version; }

Listeners<>& TextField::onChange() { return m_data->change; }
Listeners<>& TextField::onFocusIn() { return m_data->focusIn; }
Listeners<>& TextField::onFocusOut() { return m_data->focusOut; }
Listeners<>& TextField::onEnter() { return m_data->enter; }
Listeners<>& TextField::onScroll() { return m_data->scroll; }

void TextField::setText(const QString& text)
{
    if (text == m_data->text && m_data->spans.empty())
        return;
    m_data->text = text;
    m_data->spans.clear();
    m_data->caret = std::min(m_data->caret, int(text.size()));
    m_data->anchor = m_data->caret;
    textChanged();
    setScrollX(m_data->scrollX);
    setScrollY(m_data->scrollY);
}

void TextField::setHtml(const QString& html)
{
    MarkedText marked(html, m_data->format);
    setText(marked.text);
    if (marked.spans.empty())
        return;
    m_data->spans = std::move(marked.spans);
    textChanged();
}

void TextField::setFormat(const TextFormat& format)
{
    if (format == m_data->format)
        return;
    m_data->format = format;
    textChanged();
}

void TextField::setFormat(const TextFormat& format, int from, int to)
{
    const int end = std::min(to, int(m_data->text.size()));
    if (from < 0 || from >= end)
        return;
    m_data->spans.push_back({from, end, format});
    textChanged();
}

void TextField::setMultiline(bool multiline)
{
    m_data->multiline = multiline;
}

void TextField::setWordWrap(bool wrap)
{
    if (wrap == m_data->wrap)
        return;
    m_data->wrap = wrap;
    textChanged();
}

void TextField::setAutoSize(AutoSize autoSize)
{
    if (autoSize == m_data->autoSize)
        return;
    // A field that stops following its text stays as it is.
    if (autoSize == AutoSize::None) {
        m_data->height = m_data->boxHeight();
        m_data->width = m_data->boxWidth();
    }
    m_data->autoSize = autoSize;
    textChanged();
}

void TextField::setBackground(std::optional<Rgb> colour)
{
    m_data->background = colour;
    ++m_data->version;
    changed();
}

void TextField::setBorder(std::optional<Rgb> colour)
{
    m_data->border = colour;
    ++m_data->version;
    changed();
}

double TextField::width() const { return m_data->boxWidth(); }
double TextField::height() const { return m_data->boxHeight(); }

void TextField::setWidth(double width)
{
    if (width == m_data->width)
        return;
    m_data->width = width;
    if (m_data->wrap)
        textChanged();
    ++m_data->version;
    changed();
}

void TextField::setHeight(double height)
{
    if (height == m_data->height)
        return;
    m_data->height = height;
    ++m_data->version;
    changed();
}

QRectF TextField::contentBox() const
{
    return {0, 0, m_data->boxWidth(), m_data->boxHeight()};
}

double TextField::textWidth() const { return m_data->lines().width(); }
double TextField::textHeight() const { return m_data->seen().height(); }
int TextField::lineCount() const { return m_data->seen().count(); }

int TextField::charactersWithin(double width) const
{
    const TextLines& lines = m_data->linesUntil(width);
    const Line first = lines.line(0);
    if (first.width > width)
        return std::max(0, lines.characterAt(0, width));
    return first.length;
}

TextField::Line TextField::line(int index) const
{
    const TextLines& lines = m_data->seen();
    if (index < 0 || index >= lines.count())
        return {};
    Line line = lines.line(index);
    const QPointF origin = m_data->originOf(line);
    line.x = origin.x();
    line.y = origin.y();
    return line;
}

QString TextField::lineText(int index) const
{
    const Line place = line(index);
    QString text = m_data->text.mid(place.from, place.length);
    while (text.endsWith(QLatin1Char('\n')) || text.endsWith(QLatin1Char('\r')))
        text.chop(1);
    return text;
}

std::optional<QRectF> TextField::characterBox(int index) const
{
    if (index < 0 || index >= m_data->text.size())
        return {};
    const TextLines& lines = m_data->lines();
    return m_data->boxOf(lines, lines.lineOf(index), index, index + 1);
}

int TextField::characterAt(double x, double y) const
{
    const TextLines& lines = m_data->lines();
    const int index = lines.lineAt(y - gutter + m_data->scrollY);
    const Line line = lines.line(index);
    const QPointF origin = m_data->originOf(line);
    if (y < origin.y() || y >= origin.y() + line.height)
        return -1;
    return lines.characterAt(index, x - origin.x());
}

int TextField::caretAt(double x, double y) const
{
    const TextLines& lines = m_data->lines();
    const int index = lines.lineAt(y - gutter + m_data->scrollY);
    return lines.caretAt(index, x - m_data->originOf(lines.line(index)).x());
}

void TextField::setEditing(const Editing& editing)
{
    const bool wasPassword = m_data->editing.password;
    m_data->editing = editing;
    if (editing.password != wasPassword)
        textChanged();
}

void TextField::select(int begin, int end)
{
    const int size = int(m_data->text.size());
    m_data->anchor = std::clamp(begin, 0, size);
    moveCaret(std::clamp(end, 0, size), true);
}

void TextField::moveCaret(int index, bool extend)
{
    m_data->caret = index;
    if (!extend || !m_data->editing.selectable)
        m_data->anchor = index;
    m_data->caretShown = m_data->focused;
    ++m_data->version;
    changed();
    if (!m_data->focused)
        return;
    m_data->blink.start();
    // The caret stays in sight.
    const TextLines& lines = m_data->lines();
    const QRectF caret = m_data->boxOf(lines, lines.lineOf(index), index, index);
    if (const double past = caret.x() + gutter - width(); past > 0)
        setScrollX(m_data->scrollX + past);
    else if (const double before = caret.x() - gutter; before < 0)
        setScrollX(m_data->scrollX + before);
    if (const double past = caret.bottom() + gutter - height(); past > 0)
        setScrollY(m_data->scrollY + past);
    else if (const double before = caret.top() - gutter; before < 0)
        setScrollY(m_data->scrollY + before);
}

void TextField::insert(const QString& text)
{
    const Editing& limits = m_data->editing;
    QString fitting;
    for (const QChar character : text) {
        const bool isBreak = character == QLatin1Char('\n') || character == QLatin1Char('\r');
        if (isBreak ? m_data->multiline : isAllowed(character, limits.allowed))
            fitting += character;
    }
    const int from = selectionBegin();
    const int to = selectionEnd();
    if (limits.maxChars > 0) {
        fitting.truncate(std::max(0, limits.maxChars - int(m_data->text.size()) + to - from));
        if (!fitting.isEmpty() && fitting.back().isHighSurrogate())
            fitting.chop(1);
    }
    // What is refused as a whole must not cost the selection.
    if (fitting.isEmpty() && !(text.isEmpty() && from != to))
        return;
    setText(m_data->text.left(from) + fitting + m_data->text.mid(to));
    moveCaret(from + int(fitting.size()), false);
    m_data->change.call();
}

void TextField::deleteBack()
{
    if (selectionBegin() == selectionEnd()) {
        if (m_data->caret == 0)
            return;
        m_data->anchor = m_data->lines().previous(m_data->caret);
    }
    insert({});
}

double TextField::maxScrollX() const
{
    return m_data->followsText() || m_data->wrap ? 0 : std::max(0.0, textWidth() + 2 * gutter - m_data->width);
}

double TextField::maxScrollY() const
{
    return m_data->autoSize != AutoSize::None ? 0 : std::max(0.0, textHeight() + 2 * gutter - m_data->height);
}

void TextField::setScrollX(double pixels)
{
    const double now = pixels <= 0 ? 0 : std::min(pixels, maxScrollX());
    if (now == m_data->scrollX)
        return;
    m_data->scrollX = now;
    ++m_data->version;
    changed();
    m_data->scroll.call();
}

void TextField::setScrollY(double pixels)
{
    const double now = pixels <= 0 ? 0 : std::min(pixels, maxScrollY());
    if (now == m_data->scrollY)
        return;
    m_data->scrollY = now;
    ++m_data->version;
    changed();
    m_data->scroll.call();
}

void TextField::paint(Canvas& canvas) const
{
    const QRectF box = contentBox();
    if (canvas.recolours()) {
        // Emoji and marked words have colours of their own.
        Pixels copy(int(std::ceil(box.width())), int(std::ceil(box.height())));
        copy.draw(*this);
        canvas.drawPixels(copy, true);
        return;
    }
    const TextLines& lines = m_data->seen();
    QPainter& painter = canvas.painter();
    painter.setOpacity(canvas.opacity());
    if (m_data->background)
        painter.fillRect(box, QColor(QRgb(*m_data->background)));

    const bool isCut = lines.width() + 2 * gutter > box.width() || lines.height() + 2 * gutter > box.height();
    if (isCut) {
        painter.save();
        painter.setClipRect(box, Qt::IntersectClip);
    }
    QRectF shown;
    for (int i = 0; i < lines.count(); ++i) {
        const Line line = lines.line(i);
        const QPointF origin = m_data->originOf(line);
        if (origin.y() + line.height < 0)
            continue;
        if (origin.y() > box.height())
            break;
        const int from = std::max(selectionBegin(), line.from);
        const int to = std::min(selectionEnd(), line.from + line.length);
        if (from < to && m_data->focused)
            painter.fillRect(m_data->boxOf(lines, i, from, to), QColor(QRgb(selectionColour)));
        painter.setPen(QColor(QRgb(m_data->format.colour)));
        lines.draw(painter, i, origin);
        shown |= QRectF(origin, QSizeF(line.width, line.height));
    }
    if (m_data->caretShown && m_data->editing.editable && m_data->editing.systemKeyboard) {
        QRectF caret = m_data->boxOf(lines, lines.lineOf(m_data->caret), m_data->caret, m_data->caret);
        caret.setWidth(std::max(1, int(m_data->format.size / 16)));
        painter.fillRect(caret, QColor(QRgb(m_data->format.colour)));
    }
    if (!m_data->text.isEmpty())
        canvas.addText(m_data->displayed(), shown & box);
    if (isCut)
        painter.restore();

    if (m_data->border) {
        painter.setPen(QColor(QRgb(*m_data->border)));
        painter.setBrush(Qt::NoBrush);
        painter.drawRect(box.adjusted(0.5, 0.5, -0.5, -0.5));
    }
    painter.setOpacity(1);
}

void TextField::focusChanged(bool focused)
{
    m_data->focused = focused;
    m_data->caretShown = focused;
    ++m_data->version;
    changed();
    if (focused) {
        m_data->blink.setCallback(bind<&TextField::blink>(this));
        m_data->blink.start();
    } else {
        m_data->blink.stop();
    }
    (focused ? m_data->focusIn : m_data->focusOut).call();
}

void TextField::blink()
{
    m_data->caretShown = !m_data->caretShown;
    ++m_data->version;
    changed();
}

void TextField::pointerPressed(QPointF own, bool extend)
{
    moveCaret(caretAt(own.x(), own.y()), extend);
}

void TextField::keyPressed(int qtKey, int modifiers, const QString& text)
{
    const bool isCommand = modifiers & Qt::ControlModifier;
    if (isCommand && commandPressed(qtKey))
        return;
    const auto to = [&](int caret) { moveCaret(caret, modifiers & Qt::ShiftModifier); };
    const TextLines& lines = m_data->lines();
    const int caret = m_data->caret;
    const int lineIndex = lines.lineOf(caret);
    const Line line = lines.line(lineIndex);
    const bool isLast = lineIndex + 1 == lines.count();
    const auto toLine = [&](int index) {
        to(index < 0 ? 0 : index >= lines.count() ? int(m_data->text.size())
                                                  : lines.caretAt(index, lines.xOf(lineIndex, caret)));
    };
    switch (qtKey) {
    case Qt::Key_Left:
        return to(lines.previous(caret, isCommand));
    case Qt::Key_Right:
        return to(lines.next(caret, isCommand));
    case Qt::Key_Up:
        return toLine(lineIndex - 1);
    case Qt::Key_Down:
        return toLine(lineIndex + 1);
    case Qt::Key_Home:
        return to(line.from);
    case Qt::Key_End:
        return to(isLast ? int(m_data->text.size()) : lines.previous(line.from + line.length));
    default:
        break;
    }
    if (!m_data->editing.editable)
        return;
    switch (qtKey) {
    case Qt::Key_Backspace:
        return deleteBack();
    case Qt::Key_Delete:
        if (selectionBegin() == selectionEnd())
            m_data->anchor = lines.next(caret);
        if (selectionBegin() != selectionEnd())
            insert({});
        return;
    case Qt::Key_Return:
    case Qt::Key_Enter:
        return m_data->multiline ? insert(QStringLiteral("\n")) : m_data->enter.call();
    default:
        if (!isCommand && !text.isEmpty() && (text[0].isPrint() || text[0].isSurrogate()))
            insert(text);
    }
}

bool TextField::commandPressed(int qtKey)
{
    const QString selected = m_data->text.mid(selectionBegin(), selectionEnd() - selectionBegin());
    switch (qtKey) {
    case Qt::Key_A:
        select(0, int(m_data->text.size()));
        return true;
    case Qt::Key_C:
    case Qt::Key_X:
        // A password stays where it is.
        if (selected.isEmpty() || m_data->editing.password)
            return true;
        Application::copyToClipboard(selected);
        if (qtKey == Qt::Key_X && m_data->editing.editable)
            insert({});
        return true;
    case Qt::Key_V:
        if (m_data->editing.editable)
            insert(Application::clipboardText());
        return true;
    default:
        return false;
    }
}
