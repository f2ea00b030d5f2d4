/*
 * Holds a text with its formats, answers questions about its lines and paints it with selection
 * and caret. Setters that affect the layout end in textChanged(), which raises the version, makes
 * the data forget and moves a fitted box; the queries and paint() then take their lines from the
 * data. Indexes come in two kinds, those of the text and those of what is shown, which differ
 * while an input method holds a word; toShown() and fromShown() lead from one to the other.
 */
#include "platform/Canvas.h"
#include "platform/MarkedText.h"
#include "platform/Stage.h"
#include "platform/TextFieldData.h"

#include <QPainter>

namespace {
// On light and dark grounds.
constexpr QColor selectionColour(0x33, 0x90, 0xFF, 0x80);

// The part of a change in width that the left edge takes, so that the named edge or the middle
// stays in place.
double shareBefore(AutoSize autoSize)
{
    return autoSize == AutoSize::Right ? 1 : autoSize == AutoSize::Center ? 0.5 : 0;
}
}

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
        // The stored width is still that of the old text. At x 100, growing from 50 to 70, a Right
        // field moves to 80 and still ends at 150; a Center one moves to 90 and keeps its middle
        // at 125.
        setX(x() + (m_data->width - now) * share);
        m_data->width = now;
    }
    changed();
}

const QString& TextField::text() const { return m_data->text; }
QString TextField::shownText() const { return m_data->shown(); }
bool TextField::isBlank() const { return m_data->shownSize() == 0; }
const TextFormat& TextField::format() const { return m_data->format; }
bool TextField::multiline() const { return m_data->multiline; }
bool TextField::wordWrap() const { return m_data->wrap; }
AutoSize TextField::autoSize() const { return m_data->autoSize; }
quint64 TextField::contentVersion() const { return m_data->version; }

void TextField::setText(const QString& text)
{
    dropComposed();
    // Nothing to lay out again, but a held word may just have been dropped, so the shown text can
    // still be another. Equal text with formatted spans goes on, because setting a text clears
    // them.
    if (text == m_data->text && m_data->spans.empty())
        return m_data->tellShown();
    m_data->text = text;
    m_data->spans.clear();
    // A caret at 10 goes to 4 in a text of 4 units. The anchor follows it, so no selection
    // outlives its text.
    m_data->caret = std::min(m_data->caret, int(text.size()));
    m_data->anchor = m_data->caret;
    textChanged();
    // The old offsets pass through their setters again, since the new text may not scroll as far.
    setScrollX(m_data->scrollX);
    setScrollY(m_data->scrollY);
    tellKeyboard(Qt::ImQueryInput);
    m_data->tellShown();
}

void TextField::setHtml(const QString& html)
{
    MarkedText marked(html, m_data->format);
    setText(marked.text);
    if (marked.spans.empty())
        return;
    // Only after setText(), which clears the spans; the second textChanged() brings them into the
    // layout.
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
    // In a text of 5 units, 3 to 9 becomes 3 to 5. A negative start or an empty range is ignored.
    const int end = std::min(to, int(m_data->text.size()));
    if (from < 0 || from >= end)
        return;
    // Added behind earlier spans, which are neither merged nor replaced.
    m_data->spans.push_back({from, end, format});
    textChanged();
}

void TextField::cut(int length, const QString& end)
{
    // Set aside, because setText() would clear them.
    auto spans = std::exchange(m_data->spans, {});
    setText(m_data->text.left(length) + end);
    std::erase_if(spans, [&](const TextSpan& span) { return span.from >= length; });
    if (spans.empty())
        return;
    // A span that crosses the cut also covers the ending. "Hello world" cut to 5 with "..." has 8
    // units: a span 2 to 9 becomes 2 to 8, one from 6 is dropped, one that ends at 5 stays.
    for (TextSpan& span : spans)
        if (span.to > length)
            span.to = int(m_data->text.size());
    m_data->spans = std::move(spans);
    textChanged();
}

void TextField::setMultiline(bool multiline) { m_data->multiline = multiline; }

void TextField::setWordWrap(bool wrap)
{
    if (wrap == m_data->wrap)
        return;
    m_data->wrap = wrap;
    textChanged();
}

void TextField::setDeepest(double pixels)
{
    if (pixels == m_data->deepest)
        return;
    m_data->deepest = pixels;
    textChanged();
}

void TextField::setAutoSize(AutoSize autoSize)
{
    if (autoSize == m_data->autoSize)
        return;
    // A field that stops following its text stays as it is.
    if (autoSize == AutoSize::None) {
        // Read while the old mode still decides the size: without word wrap, a text 40 pixels wide
        // leaves a box of 44.
        m_data->height = m_data->boxHeight();
        m_data->width = m_data->boxWidth();
    }
    m_data->autoSize = autoSize;
    textChanged();
}

void TextField::setBackground(std::optional<Rgb> colour)
{
    // Colours of the box leave the lines alone, so the version is raised here without
    // textChanged().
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

// For a new box around the same lines: the offsets are set again for the new room, and a focused
// field brings its caret back into view.
void TextField::resized()
{
    ++m_data->version;
    changed();
    setScrollX(m_data->scrollX);
    setScrollY(m_data->scrollY);
    if (m_data->focused)
        showCaret();
}

void TextField::setWidth(double width)
{
    if (width == m_data->width)
        return;
    m_data->width = width;
    // Only wrapped lines depend on the width.
    if (m_data->wrap)
        textChanged();
    resized();
}

void TextField::setHeight(double height)
{
    if (height == m_data->height)
        return;
    m_data->height = height;
    resized();
}

QRectF TextField::contentBox() const { return {0, 0, m_data->boxWidth(), m_data->boxHeight()}; }

double TextField::textWidth() const { return m_data->lines().width(); }
double TextField::textHeight() const { return m_data->seen().height(); }
int TextField::lineCount() const { return m_data->seen().count(); }

int TextField::charactersWithin(double width) const { return m_data->linesUntil(width).charactersWithin(width); }

TextField::Line TextField::line(int index) const
{
    const TextLines& lines = m_data->seen();
    if (index < 0 || index >= lines.count())
        return {};
    Line line = lines.line(index);
    const QPointF origin = m_data->originOf(line);
    line.x = origin.x();
    line.y = origin.y();
    // Taken before line.from is overwritten, as both ends are still indexes of the shown text. The
    // length is counted anew from the converted ends, so a held word adds nothing to it.
    const int end = m_data->fromShown(line.from + line.length);
    line.from = m_data->fromShown(line.from);
    line.length = end - line.from;
    return line;
}

QString TextField::lineText(int index) const
{
    const Line place = line(index);
    // An index without a line gives an empty place and so an empty string.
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
    const int shown = m_data->toShown(index);
    // The lines can end before the text does, and a character behind the last of them has no box.
    if (const Line last = lines.line(lines.count() - 1); shown >= last.from + last.length)
        return {};
    return m_data->boxOf(lines, lines.lineOf(shown), shown, shown + 1);
}

int TextField::characterAt(double x, double y) const
{
    const TextLines& lines = m_data->lines();
    // From field to text coordinates: with a gutter of 2 and 30 scrolled, y 12 is 40 in the text.
    const int index = lines.lineAt(y - gutter + m_data->scrollY);
    const Line line = lines.line(index);
    const QPointF origin = m_data->originOf(line);
    // lineAt() gives a line for points above and below the text too, so the point is checked
    // against that line's own box.
    if (y < origin.y() || y >= origin.y() + line.height)
        return -1;
    const int shown = lines.characterAt(index, x - origin.x());
    const int character = m_data->fromShown(shown);
    // A character of a held word has no index in the text: it does not come back to itself on the
    // way there and back, and gives -1.
    return shown < 0 || m_data->toShown(character) != shown ? -1 : character;
}

// Points outside the lines are not refused as in characterAt(), so a caret position comes back for
// them as well.
int TextField::caretAt(double x, double y) const
{
    const TextLines& lines = m_data->lines();
    const int index = lines.lineAt(y - gutter + m_data->scrollY);
    return m_data->fromShown(lines.caretAt(index, x - m_data->originOf(lines.line(index)).x()));
}

QRectF TextField::paintLines(Canvas& canvas, const QRectF& box) const
{
    const TextLines& lines = m_data->seen();
    QPainter& painter = canvas.painter();
    QRectF shown;
    for (int i = 0; i < lines.count(); ++i) {
        const Line line = lines.line(i);
        const QPointF origin = m_data->originOf(line);
        if (origin.y() + line.height < 0)
            continue;
        // Lines follow each other downwards, so none after this one can be seen.
        if (origin.y() > box.height())
            break;
        const int from = std::max(selectionBegin(), line.from);
        const int to = std::min(selectionEnd(), line.from + line.length);
        // Painted before the glyphs, which stay readable on top of it.
        if (from < to && m_data->focused)
            painter.fillRect(m_data->boxOf(lines, i, from, to), selectionColour);
        painter.setPen(QColor(QRgb(m_data->format.colour)));
        lines.draw(painter, i, origin);
        shown |= QRectF(origin, QSizeF(line.width, line.height));
    }
    return shown;
}

void TextField::paintCaret(Canvas& canvas) const
{
    QRectF caret = m_data->caretBox();
    // Grows with the text and is never thinner than a pixel: size 12 gives 1, size 40 gives 2.
    caret.setWidth(std::max(1, int(m_data->format.size / 16)));
    canvas.painter().fillRect(caret, QColor(QRgb(m_data->format.colour)));
}

void TextField::paint(Canvas& canvas) const
{
    const QRectF box = contentBox();
    // The field is painted into a picture of its own first and recoloured as a whole; the size is
    // rounded up so that a box 44.5 wide loses no edge.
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

    // Clipping is set up only when needed: a text 100 wide with its gutters fits a box of 104 or
    // more. The same flag decides on the restore() below, so the two stay paired.
    const bool isCut = lines.width() + 2 * gutter > box.width() || lines.height() + 2 * gutter > box.height();
    if (isCut) {
        painter.save();
        painter.setClipRect(box, Qt::IntersectClip);
    }
    const QRectF shown = paintLines(canvas, box);
    if (m_data->caretShown && takesKeyboard())
        paintCaret(canvas);
    if (m_data->shownSize() > 0) {
        // What the user types scrolls within its field, and is not cut by it.
        QRectF whole = editing().editable ? shown & box : shown;
        // paintLines() stops at the lower edge, so the full depth is worked out here: 200 pixels
        // of text, not scrolled, reach down to 202 even in a field 50 high.
        if (!editing().editable)
            whole.setBottom(std::max(whole.bottom(), gutter + lines.height() - m_data->scrollY));
        canvas.addText({m_data->displayed(), shown & box, whole});
    }
    if (isCut)
        painter.restore();

    if (m_data->border) {
        painter.setPen(QColor(QRgb(*m_data->border)));
        painter.setBrush(Qt::NoBrush);
        // A line one pixel wide is centred on its path, so half a pixel inwards it fills whole
        // pixels: a box 100 wide is outlined from 0.5 to 99.5.
        painter.drawRect(box.adjusted(0.5, 0.5, -0.5, -0.5));
    }
    // Set back by hand, as the painter's state was saved only for a cut text.
    painter.setOpacity(1);
}
