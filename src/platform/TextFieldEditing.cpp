#include "platform/Application.h"
#include "platform/TextFieldData.h"

namespace {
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
}

const TextField::Editing& TextField::editing() const { return m_data->editing; }
int TextField::caretIndex() const { return m_data->caret; }
int TextField::selectionBegin() const { return std::min(m_data->caret, m_data->anchor); }
int TextField::selectionEnd() const { return std::max(m_data->caret, m_data->anchor); }
double TextField::scrollX() const { return m_data->scrollX; }
double TextField::scrollY() const { return m_data->scrollY; }
bool TextField::hasFocus() const { return m_data->focused; }

Listeners<>& TextField::onChange() { return m_data->change; }
Listeners<>& TextField::onFocusIn() { return m_data->focusIn; }
Listeners<>& TextField::onFocusOut() { return m_data->focusOut; }
Listeners<>& TextField::onEnter() { return m_data->enter; }
Listeners<>& TextField::onScroll() { return m_data->scroll; }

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

void TextField::pointerPressed(QPointF own, bool extend) { moveCaret(caretAt(own.x(), own.y()), extend); }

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
        to(index < 0                     ? 0
                : index >= lines.count() ? int(m_data->text.size())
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
