#pragma once

#include <QString>

// Where the text holds what somebody has typed to find it, in any case; -1 for nowhere. Who has no Turkish keyboard
// writes i for ı and İ, too.
inline qsizetype placeOf(QString searched, QString text)
{
    for (QString* each : {&searched, &text})
        each->replace(u'İ', u'i').replace(u'ı', u'i');
    return text.indexOf(searched, 0, Qt::CaseInsensitive);
}
