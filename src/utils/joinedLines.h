#pragma once

#include <QString>

// Two texts, each on lines of its own.
inline QString joinedLines(const QString& first, const QString& second)
{
    return first.isEmpty() || second.isEmpty() ? first + second : first + '\n' + second;
}
