#pragma once

#include <QString>

// A number as people write it, without blanks, signs and brackets.
inline QString digitsOf(QString text)
{
    text.removeIf([](QChar symbol) { return symbol < u'0' || symbol > u'9'; });
    return text;
}
