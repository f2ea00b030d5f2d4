#include "vo/chat/LinkVO.h"

#include <algorithm>

namespace {
constexpr size_t mostLinks = 500; // nobody chooses from more

// It shows a text from its end, so that another address is read than the one that opens.
bool isOverride(QChar c) { return c == u'\u202D' || c == u'\u202E'; }
bool isLetter(QChar c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
bool isDigit(QChar c) { return c >= '0' && c <= '9'; }
bool isWord(QChar c) { return isLetter(c) || isDigit(c) || c == '_'; }
bool isOfDomain(QChar c) { return isLetter(c) || isDigit(c) || c == '.' || c == '-'; }
// A letter left out would make it somebody else's.
bool isOfMailbox(QChar c) { return isOfDomain(c) || c == '_' || c == '+'; }
bool stopsLink(QChar c) { return c.isSpace() || c == '<' || c == '>' || c == '"'; }
// Behind an address it belongs to the sentence.
bool isPunctuation(QChar c) { return !isWord(c) && QStringView(u"`!()[]{};:'\".,<>?«»“”‘’").contains(c); }

// Reads the text once, without going back: peers choose what it has to read.
class LinkFinder {
public:
    explicit LinkFinder(const QString& text)
        : m_text(text)
        , m_size(int(text.size()))
    {
    }

    std::vector<std::shared_ptr<LinkVO>> find()
    {
        for (int i = 0; i < m_size && m_links.size() < mostLinks;)
            i = std::max(i + 1, m_text[i] == '@' ? addMail(i) : addPage(i));
        return std::move(m_links);
    }

private:
    // Both return the end of the link, or 0.
    int addPage(int start);
    int addMail(int at);
    int add(int start, int end, const char* scheme);

    bool has(int at, QLatin1String text) const
    {
        return QStringView(m_text).mid(at, text.size()).compare(text, Qt::CaseInsensitive) == 0;
    }
    int endOfScheme(int start) const;
    int endOfWww(int start) const;
    int endOfDomain(int start);
    int endOfPath(int start);
    int closing(int bracket);

    const QString& m_text;
    const int m_size;
    std::vector<std::shared_ptr<LinkVO>> m_links {};
    int m_lastEnd = 0; // of the last link
    int m_runEnd = 0; // of the characters of domains around the place that is read
    int m_runDot = 0; // before the run's top-level domain; 0 when it is no domain
    std::vector<int> m_closings {};
};

int LinkFinder::add(int start, int end, const char* scheme)
{
    const QString text = m_text.mid(start, end - start);
    m_links.push_back(make<LinkVO>(text, scheme + text));
    return m_lastEnd = end;
}

int LinkFinder::addPage(int start)
{
    if (!isWord(m_text[start]) || (start > 0 && isWord(m_text[start - 1])))
        return 0;
    const int scheme = endOfScheme(start);
    const int www = scheme ? scheme : endOfWww(start);
    const int prefix = www ? www : endOfDomain(start);
    const int end = prefix ? endOfPath(prefix) : 0;
    return end ? add(start, end, scheme ? "" : "http://") : 0;
}

int LinkFinder::endOfScheme(int start) const
{
    for (const auto scheme : {QLatin1String("http://"), QLatin1String("https://")}) {
        if (has(start, scheme))
            return start + int(scheme.size());
    }
    return 0;
}

// "www." or "www2."
int LinkFinder::endOfWww(int start) const
{
    if (!has(start, QLatin1String("www")))
        return 0;
    int end = start + 3;
    while (end < m_size && end < start + 6 && isDigit(m_text[end]))
        ++end;
    return end < m_size && m_text[end] == '.' ? end + 1 : 0;
}

// "example.com/": a top-level domain of two to four letters and a slash
int LinkFinder::endOfDomain(int start)
{
    if (start >= m_runEnd) {
        m_runEnd = start;
        while (m_runEnd < m_size && isOfDomain(m_text[m_runEnd]))
            ++m_runEnd;
        int top = m_runEnd;
        while (top > start && isLetter(m_text[top - 1]))
            --top;
        const int letters = m_runEnd - top;
        const bool isDomain = m_runEnd < m_size && m_text[m_runEnd] == '/' && letters >= 2 && letters <= 4
            && top > start && m_text[top - 1] == '.';
        m_runDot = isDomain ? top - 1 : 0;
    }
    return m_runDot > start ? m_runEnd + 1 : 0;
}

// Brackets belong to it in pairs, punctuation only when something follows.
int LinkFinder::endOfPath(int start)
{
    int end = 0;
    for (int i = start; i < m_size && !stopsLink(m_text[i]) && m_text[i] != ')';) {
        if (m_text[i] == '(') {
            i = closing(i);
            if (i == 0)
                break;
            end = i;
        } else if (!isPunctuation(m_text[i++])) {
            end = i;
        }
    }
    return end;
}

// Behind the bracket's partner; 0 when it has none before the link ends.
int LinkFinder::closing(int bracket)
{
    if (m_closings.empty()) {
        m_closings.resize(size_t(m_size));
        std::vector<int> open;
        for (int i = 0; i < m_size; ++i) {
            if (stopsLink(m_text[i])) {
                open.clear();
            } else if (m_text[i] == '(') {
                open.push_back(i);
            } else if (m_text[i] == ')' && !open.empty()) {
                m_closings[size_t(open.back())] = i + 1;
                open.pop_back();
            }
        }
    }
    return m_closings[size_t(bracket)];
}

int LinkFinder::addMail(int at)
{
    int start = at;
    while (start > m_lastEnd && isOfMailbox(m_text[start - 1]))
        --start;
    int runEnd = at + 1;
    while (runEnd < m_size && isOfDomain(m_text[runEnd]))
        ++runEnd;
    for (int dot = runEnd - 1; start < at && dot > at + 1; --dot) {
        if (m_text[dot] != '.')
            continue;
        int end = dot + 1;
        while (end < runEnd && isLetter(m_text[end]))
            ++end;
        if (end - dot > 2)
            return add(start, end, "mailto:");
    }
    return 0;
}
}

QString LinkVO::fullLink() const
{
    return "<a target='_blank' href=\"" + shortLink.toHtmlEscaped() + "\"><u>" + text.toHtmlEscaped() + "</u></a>";
}

std::vector<std::shared_ptr<LinkVO>> LinkVO::find(const QString& text)
{
    // Most texts have none.
    if (!text.contains('/') && !text.contains('@') && !text.contains(QLatin1String("www"), Qt::CaseInsensitive))
        return {};
    if (std::ranges::any_of(text, isOverride))
        return {};
    return LinkFinder(text).find();
}
