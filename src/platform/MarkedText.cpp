/*
 * Turns marked text into plain text and spans of format in one pass. At each place read() takes an
 * entity, a tag or a single character, and what is malformed stays as text. A formatting tag puts
 * the former format on a stack and its closing tag returns to it; each change of format ends the
 * span before it. Breaks around paragraphs and list items are only noted and written once
 * something follows, so they don't trail at the end.
 */
#include "platform/MarkedText.h"

#include <QRegularExpression>

namespace {
struct Entity {
    const char* name;
    char16_t character;
};
constexpr Entity entities[]
    = {{"amp", u'&'}, {"lt", u'<'}, {"gt", u'>'}, {"quot", u'"'}, {"apos", u'\''}, {"nbsp", 0xA0}};

// The character of "&name;" or "&#code;", and the length of that; nothing when it is plain text.
std::pair<QString, int> entityAt(QStringView text)
{
    // Looking at 12 characters keeps a lone "&" from searching the whole text. An end below 2
    // means no semicolon (-1) or no name, as in "&;".
    const auto end = text.left(12).indexOf(u';');
    if (end < 2)
        return {};
    const QStringView name = text.mid(1, end - 1);
    const int length = int(end) + 1;
    for (const Entity& entity : entities)
        if (name == QLatin1String(entity.name))
            return {QString(QChar(entity.character)), length};
    if (name[0] != u'#')
        return {};
    bool isNumber = false;
    // "&#x41;" has the name "#x41": the digits begin at 2 and read as 65, an "A" of length 6.
    // "&#65;" has them at 1.
    const bool isHex = name.mid(1).startsWith(u'x', Qt::CaseInsensitive);
    const char32_t code = name.mid(isHex ? 2 : 1).toUInt(&isNumber, isHex ? 16 : 10);
    // Zero, halves of surrogate pairs and numbers beyond Unicode are no characters, so the text
    // stays as written.
    if (!isNumber || code == 0 || code > QChar::LastValidCodePoint || QChar::isSurrogate(code))
        return {};
    return {QString::fromUcs4(&code, 1), length};
}

QRegularExpression patternOf(const char* attribute)
{
    // Three groups for the three ways to write a value: in double quotes, in single quotes or
    // bare.
    return QRegularExpression(QLatin1String(attribute) + QLatin1String(R"x(\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s>]+)))x"),
        QRegularExpression::CaseInsensitiveOption);
}

QString attribute(const QString& tag, const QRegularExpression& pattern)
{
    const auto match = pattern.match(tag);
    // Only one of the groups can match, and it is then the last captured. Without a match the
    // index is -1 and the result is empty.
    return match.captured(match.lastCapturedIndex());
}

// Other people's texts may ask for letters that fill the screen.
constexpr double mostGrowth = 2;

void applyFont(TextFormat& format, const QString& tag, double usualSize)
{
    static const QRegularExpression colourPattern = patternOf("color");
    static const QRegularExpression sizePattern = patternOf("size");
    bool isNumber = false;
    QString colour = attribute(tag, colourPattern);
    colour.remove(QLatin1Char('#'));
    // "#FF8800" is read as hexadecimal without its "#", and anything above 24 bits is cut off. A
    // value that is no such number leaves the colour alone.
    if (const Rgb value = colour.toUInt(&isNumber, 16); isNumber)
        format.colour = value & 0xFFFFFF;
    // With a usual size of 20, a wish for 72 gives 40.
    if (const double size = attribute(tag, sizePattern).toDouble(&isNumber); isNumber && size > 0)
        format.size = std::min(size, mostGrowth * usualSize);
}

// Line breaks that a tag wants between what stands before it and what follows.
int breaksAround(const QString& tag)
{
    if (tag == QLatin1String("p"))
        return 2;
    return tag == QLatin1String("li") ? 1 : 0;
}

void endLine(QString& text, int breaks)
{
    // Adds only what is missing: "a\n" gets one more for 2 breaks. An empty text stays empty, so
    // no text begins with blank lines.
    while (!text.isEmpty() && !text.endsWith(QString(breaks, QLatin1Char('\n'))))
        text += QLatin1Char('\n');
}

// Where the tag ends that begins here; -1 for plain text.
int endOfTag(const QString& html, int start)
{
    if (html[start] != QLatin1Char('<') || start + 1 >= html.size())
        return -1;
    // In "a < b" a space follows and in "x<3" a digit, so both remain text, as does a tag that has
    // no ">".
    const QChar first = html[start + 1];
    const bool isTag = first.isLetter() || first == QLatin1Char('/') || first == QLatin1Char('!');
    return isTag ? int(html.indexOf(QLatin1Char('>'), start)) : -1;
}

class MarkupReader {
public:
    MarkupReader(MarkedText& result, const TextFormat& base)
        : m_text(result.text)
        , m_spans(result.spans)
        , m_base(base)
        , m_now(base)
    {
    }

    void read(const QString& html)
    {
        for (int i = 0; i < html.size();) {
            if (html[i] == QLatin1Char('&')) {
                const auto [character, length] = entityAt(QStringView(html).mid(i));
                add(length ? character : html.mid(i, 1));
                // A "&" that begins no entity has length 0 but must still be passed, or the loop
                // would never end.
                i += std::max(length, 1);
            } else if (const int end = endOfTag(html, i); end >= 0) {
                onTag(html.mid(i + 1, end - i - 1).trimmed());
                i = end + 1;
            } else {
                add(html[i++]);
            }
        }
        // Writes the last span, also when tags were left open.
        setFormat(m_base);
    }

private:
    struct OpenTag {
        QString name {};
        TextFormat before {};
    };

    void add(const QString& piece)
    {
        // A line break in the source doesn't use up the noted breaks but counts towards them:
        // "<p>a</p>\n<p>b</p>" gives "a\n\nb", not three breaks.
        if (piece != QLatin1String("\n"))
            endLine(m_text, std::exchange(m_breaks, 0));
        m_text += piece;
    }

    void setFormat(const TextFormat& format)
    {
        // Text in the base format gets no span, nor does a format that held no text. As m_from
        // then moves to the end, spans are in order and never overlap.
        if (const int to = int(m_text.size()); to > m_from && m_now != m_base)
            m_spans.push_back({m_from, to, m_now});
        m_from = int(m_text.size());
        m_now = format;
    }

    void onTag(const QString& tag)
    {
        const bool closes = tag.startsWith(QLatin1Char('/'));
        static const QRegularExpression nameEnd(QStringLiteral("[\\s/]"));
        // The bool skips one character for the slash: "/b" gives "b". Cutting at a space or slash
        // makes "br/" into "br" and drops the attributes of "font".
        const QString name = tag.mid(closes).section(nameEnd, 0, 0).toLower();
        if (name == QLatin1String("br")) {
            endLine(m_text, std::exchange(m_breaks, 0));
            m_text += QLatin1Char('\n');
        } else if (const int wanted = breaksAround(name)) {
            // The larger wish wins instead of the sum: "</p><p>" makes 2 breaks, not 4.
            m_breaks = std::max(m_breaks, wanted);
            // Going through add() writes the noted breaks first, so the bullet begins a line.
            if (name == QLatin1String("li") && !closes)
                add(QStringLiteral(u"\u2022 "));
        } else if (closes) {
            close(name);
        } else {
            open(name, tag);
        }
    }

    void open(const QString& name, const QString& tag)
    {
        TextFormat format = m_now;
        if (name == QLatin1String("b"))
            format.bold = true;
        else if (name == QLatin1String("i"))
            format.italic = true;
        else if (name == QLatin1String("u"))
            format.underline = true;
        else if (name == QLatin1String("font"))
            applyFont(format, tag, m_base.size);
        else
            return;
        // Only tags that were understood get here; the closing tag of any other finds no partner
        // and does nothing.
        m_open.push_back({name, m_now});
        setFormat(format);
    }

    // What stands open inside it ends, too.
    void close(const QString& name)
    {
        // Searched from the innermost outwards. In "<b><i>x</b>" the format goes back to that
        // before "b" and both entries leave the stack, so a later "</i>" has no effect.
        const auto last
            = std::find_if(m_open.rbegin(), m_open.rend(), [&](const OpenTag& tag) { return tag.name == name; });
        if (last == m_open.rend())
            return;
        setFormat(last->before);
        m_open.erase(last.base() - 1, m_open.end());
    }

    QString& m_text;
    std::vector<TextSpan>& m_spans;
    const TextFormat m_base;
    TextFormat m_now;
    std::vector<OpenTag> m_open {};
    int m_from = 0; // where the current format begins
    int m_breaks = 0; // before the next text
};
}

MarkedText::MarkedText(const QString& html, const TextFormat& base) { MarkupReader(*this, base).read(html); }
