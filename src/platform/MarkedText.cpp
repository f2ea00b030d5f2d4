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
    const bool isHex = name.mid(1).startsWith(u'x', Qt::CaseInsensitive);
    const char32_t code = name.mid(isHex ? 2 : 1).toUInt(&isNumber, isHex ? 16 : 10);
    if (!isNumber || code == 0 || code > QChar::LastValidCodePoint || QChar::isSurrogate(code))
        return {};
    return {QString::fromUcs4(&code, 1), length};
}

QString attribute(const QString& tag, const char* name)
{
    const QRegularExpression pattern(
        QLatin1String(name) + QLatin1String(R"x(\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s>]+)))x"),
        QRegularExpression::CaseInsensitiveOption);
    const auto match = pattern.match(tag);
    return match.captured(match.lastCapturedIndex());
}

void applyFont(TextFormat& format, const QString& tag)
{
    bool isNumber = false;
    QString colour = attribute(tag, "color");
    colour.remove(QLatin1Char('#'));
    if (const Rgb value = colour.toUInt(&isNumber, 16); isNumber)
        format.colour = value & 0xFFFFFF;
    if (const double size = attribute(tag, "size").toDouble(&isNumber); isNumber && size > 0)
        format.size = size;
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
    while (!text.isEmpty() && !text.endsWith(QString(breaks, QLatin1Char('\n'))))
        text += QLatin1Char('\n');
}
}

MarkedText::MarkedText(const QString& html, const TextFormat& base)
{
    struct Open {
        QString tag;
        TextFormat before;
    };
    std::vector<Open> open;
    TextFormat now = base;
    int from = 0;
    int breaks = 0; // before the next text
    const auto add = [&](const QString& piece) {
        if (piece != QLatin1String("\n"))
            endLine(text, std::exchange(breaks, 0));
        text += piece;
    };
    const auto change = [&](const TextFormat& format) {
        if (const int to = int(text.size()); to > from && now != base)
            spans.push_back({from, to, now});
        from = int(text.size());
        now = format;
    };

    for (int i = 0; i < html.size();) {
        if (html[i] == QLatin1Char('&')) {
            const auto [character, length] = entityAt(QStringView(html).mid(i));
            add(length ? character : html.mid(i, 1));
            i += std::max(length, 1);
            continue;
        }
        const bool isTag = html[i] == QLatin1Char('<') && i + 1 < html.size()
            && (html[i + 1].isLetter() || html[i + 1] == QLatin1Char('/') || html[i + 1] == QLatin1Char('!'));
        const int end = isTag ? int(html.indexOf(QLatin1Char('>'), i)) : -1;
        if (end < 0) {
            add(html[i++]);
            continue;
        }
        const QString tag = html.mid(i + 1, end - i - 1).trimmed();
        i = end + 1;
        const bool closes = tag.startsWith(QLatin1Char('/'));
        QString name = tag.mid(closes).section(QRegularExpression(QStringLiteral("[\\s/]")), 0, 0).toLower();
        if (name == QLatin1String("br")) {
            endLine(text, std::exchange(breaks, 0));
            text += QLatin1Char('\n');
            continue;
        }
        if (const int wanted = breaksAround(name)) {
            breaks = std::max(breaks, wanted);
            if (name == QLatin1String("li") && !closes)
                add(QStringLiteral(u"\u2022 "));
            continue;
        }
        if (closes) {
            const auto last
                = std::find_if(open.rbegin(), open.rend(), [&](const Open& tag) { return tag.tag == name; });
            if (last == open.rend())
                continue;
            change(last->before);
            open.erase(last.base() - 1, open.end());
            continue;
        }
        TextFormat format = now;
        if (name == QLatin1String("b"))
            format.bold = true;
        else if (name == QLatin1String("i"))
            format.italic = true;
        else if (name == QLatin1String("u"))
            format.underline = true;
        else if (name == QLatin1String("font"))
            applyFont(format, tag);
        else
            continue;
        open.push_back({name, now});
        change(format);
    }
    change(base);
}
