#pragma once

#include <QString>

// Standard error tells people what goes on; standard output is what a test program reads.
class Log {
public:
    static void note(const QString& text);
    static void refused(const QString& what, const QString& why);
    static void answer(const QString& line);
};
