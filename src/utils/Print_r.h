#pragma once

#include <QJsonValue>
#include <QString>

// Shows the fields of a record on the debug output. Only a debugging build does.
class Print_r {
public:
    // The text as shown; "" on a release build.
    static QString show(const QJsonValue& object);
};
