/*
 * Turns keys, pointer presses and calls into changes of a field's text, caret, selection and
 * scroll offsets. Typing, pasting and deleting go through insert(), which filters the new text
 * with fitting() and room(), hands the result to replaceText() and then calls the change
 * listeners. Arrow keys and presses end in moveCaret(). The selection is what lies between caret
 * and anchor, in either order, and is empty when they are equal. A word still being composed is
 * settled before an edit, because indices into the text and into the laid out lines agree only
 * without one.
 */
#include "platform/Application.h"
#include "platform/Clock.h"
#include "platform/Device.h"
#include "platform/TextFieldData.h"

#include <QGuiApplication>
#include <QLineF>
#include <QStyleHints>
#include <QTextBoundaryFinder>

#include <limits>

namespace {
bool isAllowed(QChar character, const QString& allowed)
{
    if (allowed.isEmpty())
        return true;
    // Reads "a-z_" as the range from a to z and the single character _. A hyphen at either end of
    // the list stands for itself, as it has no neighbour on one side.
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

// Half an emoji can't be judged. The joiners have no look of their own, but many languages need them within words.
bool isWritten(QChar character)
{
    return character.isPrint() || character.isSurrogate() || character == QChar(0x200C) || character == QChar(0x200D);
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
Listeners<>& TextField::onShownText() { return m_data->shownText; }
Listeners<>& TextField::onFocusIn() { return m_data->focusIn; }
Listeners<>& TextField::onFocusOut() { return m_data->focusOut; }

void TextField::setEditing(const Editing& editing)
{
    const bool wasPassword = m_data->editing.password;
    m_data->editing = editing;
    if (editing.password != wasPassword)
        textChanged();
    if (editing.selectable)
        addPointer(PointerKind::Wheel, bind<&TextField::onWheel>(this));
    tellKeyboard(Qt::ImQueryAll);
}

void TextField::select(int begin, int end)
{
    settle();
    const int size = int(m_data->text.size());
    m_data->anchor = std::clamp(begin, 0, size);
    moveCaret(std::clamp(end, 0, size), true);
}

void TextField::moveCaret(int index, bool extend)
{
    // The index is taken as it is: callers must keep it between 0 and the text's size. A field
    // that is not selectable ignores extend, so its selection is empty afterwards.
    m_data->caret = index;
    if (!extend || !m_data->editing.selectable)
        m_data->anchor = index;
    showCaret();
    tellKeyboard(Qt::ImQueryInput);
}

// The caret stays in sight.
void TextField::showCaret()
{
    ++m_data->version;
    changed();
    m_data->caretShown = m_data->focused;
    if (!m_data->focused)
        return;
    m_data->blink.start();
    const QRectF caret = m_data->caretBox();
    // With a width of 100, a gutter of 2 and the caret at 120 the field scrolls on by 22, which
    // puts the caret 2 pixels before the edge.
    if (const double past = caret.x() + gutter - width(); past > 0)
        setScrollX(m_data->scrollX + past);
    else if (const double before = caret.x() - gutter; before < 0)
        setScrollX(m_data->scrollX + before);
    if (const double past = caret.bottom() + gutter - height(); past > 0)
        setScrollY(m_data->scrollY + past);
    else if (const double before = caret.top() - gutter; before < 0)
        setScrollY(m_data->scrollY + before);
}

// What the field takes of a text.
QString TextField::fitting(const QString& text, int room) const
{
    QString fits;
    for (int i = 0; i < text.size(); ++i) {
        const bool isReturn = text[i] == QLatin1Char('\r');
        if (isReturn && i + 1 < text.size() && text[i + 1] == QLatin1Char('\n'))
            continue;
        const QChar typed = isReturn ? QLatin1Char('\n') : text[i];
        const QChar character = m_data->editing.toCapitals ? typed.toUpper() : typed;
        if (character == QLatin1Char('\n') ? m_data->multiline : isAllowed(character, m_data->editing.allowed))
            fits += character;
    }
    if (fits.size() <= room)
        return fits;
    // No half of an emoji.
    QTextBoundaryFinder characters(QTextBoundaryFinder::Grapheme, fits);
    // An emoji of two units in a room of 1 puts the finder in its middle; the boundary before that
    // is 0, so nothing of it is kept.
    characters.setPosition(room);
    return fits.left(characters.isAtBoundary() ? room : int(characters.toPreviousBoundary()));
}

// For so many characters beside those that stay.
int TextField::room(int others) const
{
    const int most = m_data->editing.maxChars;
    return most > 0 ? std::max(0, most - others) : std::numeric_limits<int>::max();
}

void TextField::insert(const QString& text)
{
    settle();
    const int from = selectionBegin();
    const int to = selectionEnd();
    // The selected characters are about to go, so they leave their room to the new ones: at
    // maxChars 5, "hello" with two letters selected takes two more.
    const QString fits = fitting(text, room(int(m_data->text.size()) - (to - from)));
    // What is refused as a whole must not cost the selection.
    if (fits.isEmpty() && !(text.isEmpty() && from != to))
        return;
    const int caret = from + int(fits.size());
    m_data->spans.clear();
    replaceText(m_data->text.left(from) + fits + m_data->text.mid(to), caret, caret);
    m_data->change.call();
}

void TextField::replaceText(const QString& text, int caret, int anchor)
{
    if (text != m_data->text)
        m_data->spans.clear();
    m_data->text = text;
    m_data->caret = caret;
    m_data->anchor = anchor;
    textChanged();
    // Setting the same offsets again clamps them to the new text, which may be shorter.
    // showCaret() comes after that, since it scrolls on from them, and the listeners hear last,
    // when text and caret agree.
    setScrollX(m_data->scrollX);
    setScrollY(m_data->scrollY);
    showCaret();
    tellKeyboard(Qt::ImQueryInput);
    m_data->tellShown();
}

void TextField::deleteBack()
{
    settle();
    if (selectionBegin() == selectionEnd()) {
        if (m_data->caret == 0)
            return;
        // With nothing selected, the character before the caret is selected first, so that
        // insert() with an empty text deletes it like any selection.
        m_data->anchor = m_data->lines().previous(m_data->caret);
    }
    insert({});
}

double TextField::maxScrollX() const
{
    // A field that grows with its text or wraps it has nothing to the side. Otherwise a text 150
    // wide in a field of 100 scrolls by at most 150 + 4 - 100 = 54.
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
}

void TextField::setScrollY(double pixels)
{
    const double now = pixels <= 0 ? 0 : std::min(pixels, maxScrollY());
    if (now == m_data->scrollY)
        return;
    m_data->scrollY = now;
    ++m_data->version;
    changed();
}

void TextField::focusChanged(bool focused)
{
    // A drag that goes on after the focus was lost must not select: without taps pointerPressed()
    // ignores it.
    if (!focused)
        m_data->press.taps = 0;
    m_data->focused = focused;
    m_data->blink.setCallback(bind<&TextField::blink>(this));
    showCaret();
    if (!focused)
        m_data->blink.stop();
    tellKeyboard(Qt::ImQueryAll);
    (focused ? m_data->focusIn : m_data->focusOut).call();
}

void TextField::blink()
{
    m_data->caretShown = !m_data->caretShown;
    ++m_data->version;
    changed();
}

// --- The pointer ---

// What so many taps in a row select: nothing, the word or the line.
TextField::Range TextField::unitAt(QPointF own, int taps) const
{
    if (taps == 1) {
        const int caret = caretAt(own.x(), own.y());
        return {caret, caret};
    }
    const QString& text = m_data->text;
    const int size = int(text.size());
    const int under = characterAt(own.x(), own.y());
    const int character = std::max(0, under >= 0 ? under : caretAt(own.x(), own.y()) - 1);
    // The ends of words would give away something of a password, so it is selected whole.
    if (m_data->editing.password || size == 0)
        return {0, size};
    if (taps == 2) {
        QTextBoundaryFinder words(QTextBoundaryFinder::Word, text);
        words.setPosition(character);
        const int from = words.isAtBoundary() ? character : int(words.toPreviousBoundary());
        words.setPosition(character);
        return {from, int(words.toNextBoundary())};
    }
    const auto end = text.indexOf(QLatin1Char('\n'), character);
    // For "ab\ncd" and character 3 there is no later break and one at 2, which gives 3 to 5.
    // Character 0 is set apart because lastIndexOf() takes -1 for the last character.
    const auto before = character == 0 ? -1 : text.lastIndexOf(QLatin1Char('\n'), character - 1);
    return {int(before) + 1, end < 0 ? size : int(end)};
}

void TextField::pointerPressed(QPointF own, bool extend)
{
    settle();
    Data::Press& press = m_data->press;
    if (!extend) {
        const bool again = press.taps > 0
            && Clock::now() - press.time <= QGuiApplication::styleHints()->mouseDoubleClickInterval()
            && QLineF(own, press.at).length() <= m_data->format.size;
        // Quick taps on nearly the same spot run 1, 2, 3 and then 1 again; a field that is not
        // selectable stays at 1.
        const int taps = again && m_data->editing.selectable ? press.taps % 3 + 1 : 1;
        const Range unit = unitAt(own, taps);
        // Caret, anchor and scroll offset are kept from before the press, since moveCaret() below
        // changes them and fingerDragged() needs them back.
        press = {
            .at = own,
            .time = Clock::now(),
            .taps = taps,
            .from = unit.from,
            .to = unit.to,
            .caret = m_data->caret,
            .anchor = m_data->anchor,
            .scrollY = m_data->scrollY,
        };
        m_data->anchor = unit.from;
        moveCaret(unit.to, true);
        if (Device::facts().isPhone && !m_data->focused)
            m_data->touch = make<FieldTouch>(*stage(), *this, toStage(own));
        return;
    }
    // A finger trembles, and its press may have been on something else.
    if (press.taps == 0)
        return;
    if (Device::facts().isPhone && press.taps == 1 && maxScrollY() > 0)
        return fingerDragged(own);
    if (!m_data->focused)
        return;
    const Range unit = unitAt(own, press.taps);
    if (!press.drags && unit.from == press.from && unit.to == press.to)
        return;
    press.drags = true;
    // The unit pressed first stays selected whichever way the drag goes. With the word 6 to 11
    // pressed, dragging back to 0 to 5 puts the anchor at 11 and the caret at 0; dragging on to 12
    // to 15 puts the anchor at 6 and the caret at 15.
    const bool isBefore = unit.from < press.from;
    m_data->anchor = isBefore ? press.to : press.from;
    moveCaret(isBefore ? unit.from : std::max(unit.to, press.to), true);
}

// On a phone a drag moves a long text; the caret stays where it was.
void TextField::fingerDragged(QPointF own)
{
    Data::Press& press = m_data->press;
    const double way = press.at.y() - own.y();
    if (!press.drags && std::abs(way) < m_data->format.size / 2)
        return;
    if (!press.drags) {
        press.drags = true;
        // The press had already moved the caret. It is put back directly, not through moveCaret(),
        // which would scroll to it.
        m_data->caret = press.caret;
        m_data->anchor = press.anchor;
        tellKeyboard(Qt::ImQueryInput);
    }
    // Counted from the offset at the press, so repeated calls do not add up: a finger 30 pixels
    // higher gives that offset plus 30.
    setScrollY(press.scrollY + way);
}

void TextField::onWheel(PointerEvent& event)
{
    if (maxScrollY() <= 0)
        return;
    setScrollY(m_data->scrollY - event.delta * m_data->lines().line(0).height);
    event.stop();
}

// --- A real keyboard ---

void TextField::keyPressed(int qtKey, int modifiers, const QString& text)
{
    if ((qtKey >= Qt::Key_Shift && qtKey <= Qt::Key_ScrollLock) || qtKey == Qt::Key_AltGr)
        return;
    // A key begins something new, so an equal word written later is no repetition. Cleared before
    // settle(), which may leave a word of its own there.
    Data::wordDoneWith().clear();
    settle();
    // Control and Alt together are AltGr, which writes.
    const bool isCommand = (modifiers & Qt::ControlModifier) && !(modifiers & Qt::AltModifier);
    const bool pastes = qtKey == Qt::Key_Insert && (modifiers & Qt::ShiftModifier);
    if ((isCommand || pastes) && commandPressed(pastes ? int(Qt::Key_V) : qtKey))
        return;
    if (moveKeyPressed(qtKey, isCommand, modifiers & Qt::ShiftModifier) || !m_data->editing.editable)
        return;
    const auto removeTo = [&](int other) {
        if (selectionBegin() == selectionEnd())
            m_data->anchor = other;
        if (selectionBegin() != selectionEnd())
            insert({});
    };
    switch (qtKey) {
    case Qt::Key_Backspace:
        return removeTo(m_data->lines().previous(m_data->caret, isCommand));
    case Qt::Key_Delete:
        return removeTo(m_data->lines().next(m_data->caret, isCommand));
    case Qt::Key_Return:
    case Qt::Key_Enter:
        if (m_data->multiline)
            insert(QStringLiteral("\n"));
        return;
    default:
        if (!isCommand && !text.isEmpty() && isWritten(text[0]))
            insert(text);
    }
}

bool TextField::moveKeyPressed(int qtKey, bool far, bool extend)
{
    const TextLines& lines = m_data->lines();
    const int size = int(m_data->text.size());
    const int caret = m_data->caret;
    const int lineIndex = lines.lineOf(caret);
    const Line line = lines.line(lineIndex);
    const auto lineTo = [&](int index) {
        // Above the first line the caret goes to the start of the text, below the last to its end;
        // between them it keeps its horizontal place.
        return index < 0 ? 0 : index >= lines.count() ? size : lines.caretAt(index, lines.xOf(lineIndex, caret));
    };
    const auto sideTo = [&](bool onwards) {
        // A plain arrow only closes a selection: from 2 to 5, back gives 2 and onwards gives 5,
        // wherever the caret was.
        if (!extend && !far && selectionBegin() != selectionEnd())
            return onwards ? selectionEnd() : selectionBegin();
        return onwards ? lines.next(caret, far) : lines.previous(caret, far);
    };
    // In a line that reads from right to left, the left arrow goes onwards in the text.
    const bool leftwards = m_data->text.mid(line.from, line.length).isRightToLeft();
    int to = 0;
    switch (qtKey) {
    case Qt::Key_Left:
        to = sideTo(leftwards);
        break;
    case Qt::Key_Right:
        to = sideTo(!leftwards);
        break;
    case Qt::Key_Up:
        to = lineTo(lineIndex - 1);
        break;
    case Qt::Key_Down:
        to = lineTo(lineIndex + 1);
        break;
    case Qt::Key_Home:
        to = far ? 0 : line.from;
        break;
    case Qt::Key_End:
        // A line's length includes the character at which it breaks, and the index after that
        // already belongs to the next line. For "abc\n" that is 4, so the caret goes to 3.
        to = far || lineIndex + 1 == lines.count() ? size : lines.previous(line.from + line.length);
        break;
    default:
        return false;
    }
    moveCaret(to, extend);
    return true;
}

// True means that the key is used up, even if nothing was copied or pasted; keyPressed() goes on
// only after false.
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
