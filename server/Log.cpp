#include "Log.h"

#include <QTime>
#include <cstdio>

void Log::note(const QString& text)
{
    std::fprintf(
        stderr, "%s %s\n", qPrintable(QTime::currentTime().toString("HH:mm:ss.zzz")), text.toUtf8().constData());
}

void Log::refused(const QString& what, const QString& why) { note("REFUSED " + what + ": " + why); }

void Log::answer(const QString& line)
{
    std::printf("%s\n", line.toUtf8().constData());
    std::fflush(stdout);
}
