#pragma once

#include <QString>

#include <algorithm>

// How much of the text's first `length` characters may stay, by a test that is told each length it tries. After a few
// single ones they go by more at a time: thousands may have no width, and each test lays out the text.
template <class Fits> int fittingLength(const QString& text, int length, Fits fits)
{
    constexpr int singles = 16; // a long word
    int step = 1;
    for (int tries = 1; !fits(length) && length > 0; ++tries) {
        length = std::max(0, length - step);
        step *= tries > singles ? 2 : 1;
        // Half of an emoji is none.
        if (length > 0 && text[length - 1].isHighSurrogate())
            --length;
    }
    return length;
}
