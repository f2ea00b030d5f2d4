#pragma once

#include "platform/Object.h"

#include <QString>

// A caption and what it says.
class Entry : public Object {
public:
    Entry(QString title, QString value)
        : title(std::move(title))
        , value(std::move(value))
    {
    }

    const QString title;
    const QString value;
};
