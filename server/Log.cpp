/*
 * Writes time-stamped notes to standard error and bare lines to standard output, and marks a
 * refusal by whether its text contains words announced before.
 */
#include "Log.h"

#include <QTime>
#include <algorithm>
#include <cstdio>

namespace {
QStringList& expected()
{
    static QStringList words;
    return words;
}
}

void Log::note(const QString& text)
{
    std::fprintf(
        stderr, "%s %s\n", qPrintable(QTime::currentTime().toString("HH:mm:ss.zzz")), text.toUtf8().constData());
}

void Log::refused(const QString& what, const QString& why)
{
    const QString text = what + ": " + why;
    const bool isExpected = std::ranges::any_of(expected(), [&](const QString& words) { return text.contains(words); });
    note((isExpected ? "refused as expected, " : "REFUSED ") + text);
}

void Log::expect(const QString& words) { expected().append(words); }

void Log::answer(const QString& line)
{
    std::printf("%s\n", line.toUtf8().constData());
    // Flushed at once: into a pipe standard output is buffered, and a waiting reader would not see
    // the line yet.
    std::fflush(stdout);
}
