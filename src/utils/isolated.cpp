/*
 * Puts text that may run leftwards between isolating marks, so that it cannot reorder the words
 * around it.
 */
#include "utils/isolated.h"

#include "utils/inOneLine.h"

#include <QList>

#include <algorithm>

namespace {
constexpr QChar beginning = u'\u2068';
constexpr QChar end = u'\u2069';

// It turns what follows, too, until its end is marked.
bool isTurningMark(QChar c) { return (c >= u'\u202A' && c <= u'\u202E') || (c >= u'\u2066' && c <= end); }

bool runsLeftwards(char32_t c)
{
    const QChar::Direction direction = QChar::direction(c);
    return direction == QChar::DirR || direction == QChar::DirAL;
}
}

QString isolated(const QString& text)
{
    QString harmless = inOneLine(text);
    // Whole code points are checked, as some leftward scripts need two UTF-16 units for a letter.
    if (std::ranges::none_of(text, isTurningMark) && std::ranges::none_of(text.toUcs4(), runsLeftwards))
        return harmless;
    // A mark left inside could close the isolation early.
    harmless.removeIf(isTurningMark);
    return beginning + harmless + end;
}
