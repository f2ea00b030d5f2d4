#pragma once

#include <QString>

// A number as people write it, in any script, without blanks, signs and brackets.
inline QString digitsOf(const QString& text)
{
    QString digits;
    for (const QChar symbol : text)
        if (const int value = symbol.digitValue(); value >= 0)
            digits += QChar(u'0' + value);
    return digits;
}
