#pragma once

#include "platform/Object.h"

#include <QString>

// A heading between the rows of a list; pickers ignore taps on it.
class SectionTitle : public Object {
public:
    explicit SectionTitle(QString title)
        : title(std::move(title))
    {
    }
    const QString title;
};
