/*
 * Breaks a text into lines with a QTextLayout and answers questions of place: which line lies at a
 * height, which character at a point, where the caret goes next. The constructor does the layout
 * once, and the questions only read it. laidOut() changes characters but not their number, so an
 * index from the layout is also one into the caller's text. Where the lines stand is held in
 * m_lines; the layout's own lines are not moved.
 */
#include "platform/TextLines.h"

#include "platform/Fonts.h"

#include <QGlyphRun>
#include <QRawFont>
#include <QTextBoundaryFinder>

#include <algorithm>
#include <cmath>

namespace {
constexpr double anyWidth = 1 << 24;
constexpr int longestWord = 2000;

// The layout knows one kind of line break. A digit on a key is the digit and a frame around it, of which the fonts have
// but an empty tile. Every character keeps its index.
QString laidOut(QString text)
{
    // Order matters: the pair comes before the lone frame, and \r\n before the lone \r, else one
    // break would become two. Each replacement is as long as what it replaces, so "a\r\nb" keeps
    // its 4 units and has 2 lines.
    text.replace(QStringLiteral(u"\uFE0F\u20E3"), QStringLiteral(u"\u200D\u200D"));
    text.replace(QChar(0x20E3), QChar(0x200D));
    text.replace(QLatin1String("\r\n"), QString(QChar(0x200B)) + QChar::LineSeparator);
    text.replace(QLatin1Char('\r'), QChar::LineSeparator);
    text.replace(QLatin1Char('\n'), QChar::LineSeparator);
    return text;
}

// Judges single UTF-16 units: U+1F600 is D83D DE00, and both halves count. The joiner and the
// variation selector count too, so a joined emoji stays one run in plainEmoji().
bool isEmoji(QChar c)
{
    const char16_t code = c.unicode();
    return (code >= 0x2190 && code <= 0x2BFF) || (code >= 0xD83C && code <= 0xD83E) || c.isLowSurrogate()
        || code == 0x200D || code == 0xFE0F;
}

// The bold face has some emoji in black: all of them come from the other faces.
std::vector<TextSpan> plainEmoji(const QString& text, const TextFormat& format, const std::vector<TextSpan>& spans)
{
    const auto isBold = [](const TextSpan& span) { return span.format.bold; };
    if (!format.bold && std::ranges::none_of(spans, isBold))
        return {};
    std::vector<TextSpan> found;
    for (int i = 0; i < text.size(); ++i) {
        if (!isEmoji(text[i]))
            continue;
        const int from = i;
        while (i < text.size() && isEmoji(text[i]))
            ++i;
        TextFormat plain = format;
        for (const TextSpan& span : spans)
            if (span.from <= from && span.to > from)
                plain = span.format;
        if (std::exchange(plain.bold, false))
            found.push_back({from, i, plain});
    }
    return found;
}

// Marks of direction are not seen, but come from a font that may be higher than the line's.
std::vector<TextSpan> flatMarks(const QString& text, const TextFormat& format)
{
    TextFormat flat = format;
    flat.size = 1;
    std::vector<TextSpan> found;
    for (int i = 0; i < text.size(); ++i)
        if (const QChar c = text[i]; (c >= u'\u202A' && c <= u'\u202E') || (c >= u'\u2066' && c <= u'\u2069'))
            found.push_back({i, i + 1, flat});
    return found;
}

// To break a word, the layout looks through the whole of it for each line anew.
bool hasEndlessWord(const QString& text)
{
    if (text.size() <= longestWord)
        return false;
    // Measures the stretches between places where a line may break: 5000 letters with no such
    // place give 5000 - 0, more than longestWord. wrapModeOf() then lets the whole text break
    // anywhere.
    QTextBoundaryFinder words(QTextBoundaryFinder::Line, text);
    qsizetype from = 0;
    for (qsizetype to = words.toNextBoundary(); to >= 0; to = words.toNextBoundary())
        if (to - std::exchange(from, to) > longestWord)
            return true;
    return false;
}

QTextOption::WrapMode wrapModeOf(const QString& text)
{
    return hasEndlessWord(text) ? QTextOption::WrapAnywhere : QTextOption::WrapAtWordBoundaryOrAnywhere;
}

bool runsLeftwards(const QString& text)
{
    return std::ranges::any_of(
        text, [](QChar c) { return c.direction() == QChar::DirR || c.direction() == QChar::DirAL; });
}

bool hasAccentedCapital(const QString& text, const QTextLine& line)
{
    const auto isOne = [](QChar c) { return c.isUpper() && c.decompositionTag() == QChar::Canonical; };
    return std::ranges::any_of(QStringView(text).mid(line.textStart(), line.textLength()), isOne);
}

// The line's height is that of plain letters.
double riseAbove(const QTextLine& line)
{
    // Glyph places count downwards from the top of the layout, so ink above it is negative; 0
    // means that nothing sticks out.
    double top = 0;
    for (const QGlyphRun& run : line.glyphRuns()) {
        const QRawFont font = run.rawFont();
        const QList<quint32> glyphs = run.glyphIndexes();
        const QList<QPointF> places = run.positions();
        for (qsizetype i = 0; i < glyphs.size(); ++i)
            top = std::min(top, places[i].y() + font.boundingRect(glyphs[i]).top());
    }
    return -top;
}

QTextLayout::FormatRange rangeOf(const TextSpan& span)
{
    QTextLayout::FormatRange range;
    range.start = span.from;
    range.length = span.to - span.from;
    range.format.setFont(Fonts::of(span.format));
    range.format.setForeground(QColor(QRgb(span.format.colour)));
    return range;
}
}

TextLines::TextLines(const QString& text, const TextFormat& format, const std::vector<TextSpan>& spans,
    std::optional<double> wrapAt, double freeAbove, double deepest)
    : m_layout(laidOut(text), Fonts::of(format))
{
    QTextOption option;
    option.setWrapMode(wrapAt ? wrapModeOf(text) : QTextOption::NoWrap);
    if (!wrapAt)
        option.setFlags(QTextOption::IncludeTrailingSpaces);
    // Else the layout looks for the first letter again and again, through thousands of emoji.
    if (!text.isEmpty())
        option.setTextDirection(m_layout.text().isRightToLeft() ? Qt::RightToLeft : Qt::LeftToRight);
    m_layout.setTextOption(option);
    m_layout.setCacheEnabled(true);
    QList<QTextLayout::FormatRange> ranges;
    for (const TextSpan& span : spans)
        ranges << rangeOf(span);
    for (const TextSpan& span : plainEmoji(text, format, spans))
        ranges << rangeOf(span);
    for (const TextSpan& span : flatMarks(text, format))
        ranges << rangeOf(span);
    if (!ranges.isEmpty())
        m_layout.setFormats(ranges);

    m_layout.beginLayout();
    for (QTextLine line = m_layout.createLine(); line.isValid();
         line = m_height < deepest ? m_layout.createLine() : QTextLine()) {
        line.setLineWidth(wrapAt ? std::max(1.0, *wrapAt) : anyWidth);
        const double top = m_lines.empty() ? 0 : m_height + format.leading;
        m_lines.push_back({
            .y = top,
            .width = line.naturalTextWidth(),
            .height = std::ceil(line.height()),
            .ascent = line.ascent(),
            .descent = line.descent(),
            .from = line.textStart(),
            .length = line.textLength(),
        });
        m_width = std::max(m_width, std::ceil(m_lines.back().width));
        m_height = top + m_lines.back().height;
    }
    m_layout.endLayout();
    // Ink 5.2 above the first line with 2 free moves all lines down by ceil(3.2) = 4. Accents in
    // later lines are not looked at.
    if (freeAbove < anyRise && hasAccentedCapital(text, m_layout.lineAt(0)))
        moveDown(std::ceil(riseAbove(m_layout.lineAt(0)) - freeAbove));
}

void TextLines::moveDown(double pixels)
{
    if (pixels <= 0)
        return;
    for (TextField::Line& line : m_lines)
        line.y += pixels;
    m_height += pixels;
}

int TextLines::lineAt(double y) const
{
    // A height in the gap between two lines counts for the lower one, one above the text for the
    // first and one below it for the last.
    const auto below = std::find_if(
        m_lines.begin(), m_lines.end(), [y](const TextField::Line& line) { return y < line.y + line.height; });
    return int(std::min<std::ptrdiff_t>(below - m_lines.begin(), count() - 1));
}

int TextLines::lineOf(int character) const
{
    // Finds the last line that begins at or before the character: an index where a line begins
    // belongs to that line, not to the end of the one before.
    const auto after = std::find_if(
        m_lines.begin(), m_lines.end(), [character](const TextField::Line& line) { return line.from > character; });
    return int(std::max<std::ptrdiff_t>(after - m_lines.begin(), 1)) - 1;
}

int TextLines::characterAt(int line, double x) const
{
    const TextField::Line& place = m_lines[std::size_t(line)];
    if (x < 0 || x >= place.width)
        return -1;
    return m_layout.lineAt(line).xToCursor(x, QTextLine::CursorOnCharacter);
}

int TextLines::charactersWithin(double width) const
{
    const TextField::Line& first = m_lines.front();
    if (first.width <= width)
        return first.length;
    // Without letters that run from right to left, the character at the edge has all that fit
    // before it: at 10 pixels each and a width of 35 it is index 3, so three fit.
    if (!runsLeftwards(m_layout.text()))
        return std::max(0, characterAt(0, width));
    // At the edge may stand the first letter: what fits is known only when it stands by itself.
    QTextLayout narrow(m_layout.text(), m_layout.font());
    // Takes over direction and flags and changes only the wrapping, so that the narrow line reads
    // like the wide one but may break within a word.
    QTextOption option = m_layout.textOption();
    option.setWrapMode(QTextOption::WrapAnywhere);
    narrow.setTextOption(option);
    narrow.setFormats(m_layout.formats());
    narrow.beginLayout();
    QTextLine line = narrow.createLine();
    line.setLineWidth(std::max(1.0, width));
    narrow.endLayout();
    return line.textLength();
}

int TextLines::next(int caret, bool wholeWord) const
{
    // Cursor places lie between whole characters, so an emoji of two units is stepped over at
    // once.
    return m_layout.nextCursorPosition(caret, wholeWord ? QTextLayout::SkipWords : QTextLayout::SkipCharacters);
}

int TextLines::previous(int caret, bool wholeWord) const
{
    return m_layout.previousCursorPosition(caret, wholeWord ? QTextLayout::SkipWords : QTextLayout::SkipCharacters);
}
