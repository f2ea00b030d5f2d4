#pragma once

#include <QString>

// The newest 200 lines of the log, as crash reports carry them. See echo.cpp.
class EchoParser {
public:
    static QString stock(); // newest first
    static QString lastMessage(); // the second newest line
    static void clearStock();

private:
    friend void echo(const QString&, const QString&, const QString&, bool);
    static void add(const QString& line);
};
