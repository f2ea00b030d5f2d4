#pragma once

#include <QString>

// Standard error tells people what goes on; standard output is what a test program reads.
class Log {
public:
    static void note(const QString& text);
    // No sound app would have asked for it, unless somebody has said that it comes.
    static void refused(const QString& what, const QString& why);
    static void expect(const QString& words); // in refusals from now on; no words stand for all
    static void answer(const QString& line);
};
