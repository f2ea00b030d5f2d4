#pragma once

#include <QString>

// At most so many characters, then "...".
inline QString shortened(const QString& text, int most)
{
    if (text.size() <= most)
        return text;
    // An emoji of two halves stays whole.
    return text.left(text[most - 1].isHighSurrogate() ? most - 1 : most) + "...";
}
