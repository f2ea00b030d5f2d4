#pragma once

#include "platform/Object.h"

#include <QDate>

// Stands between the messages of two days.
class DayRow : public Object {
public:
    explicit DayRow(QDate day)
        : day(day)
    {
    }
    const QDate day;
};
