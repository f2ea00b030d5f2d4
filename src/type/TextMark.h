#pragma once

#include "Config.h"

#include <QString>

// What stands before the enciphered part of a message's text: nothing, or some of these in this order.
class TextMark {
public:
    static constexpr QLatin1String ADDRESS {"^"}; // on both sides of the uid of the only member who gets the message
    static constexpr QLatin1String LOCAL {"|"}; // stays on this device
    static constexpr QLatin1String INVOICE {Config::BOUNDS_INVOICE}; // who pays may change the message
    static constexpr QLatin1String LOCKED {"!"}; // enciphered with the chat's PIN first

    // 0 without an address.
    static qsizetype endOfAddress(const QString& text)
    {
        return text.startsWith(ADDRESS) ? text.indexOf(ADDRESS, 1) + 1 : 0;
    }
    // Where the enciphered part begins.
    static qsizetype endOfAll(const QString& text)
    {
        qsizetype end = endOfAddress(text);
        for (const QLatin1String mark : {LOCAL, INVOICE, LOCKED})
            if (QStringView(text).sliced(end).startsWith(mark))
                end += mark.size();
        return end;
    }
};
