#pragma once

#include <QString>

#include <algorithm>

// For names: nobody's has more lines, unless the rest is to look like the app's own words.
inline QString inOneLine(QString name)
{
    const auto isLineBreak = [](QChar c) {
        return (c >= u'\n' && c <= u'\r') || c == u'\u0085' || c == QChar::LineSeparator
            || c == QChar::ParagraphSeparator;
    };
    std::ranges::replace_if(name, isLineBreak, u' ');
    return name;
}
