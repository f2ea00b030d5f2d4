#pragma once

#include "sys/echo/echo.h"

// Stands where a feature that is still to be written will be called.
inline void notYet(const char* feature)
{
    echo(QStringLiteral("notYet"), QString::fromLatin1(feature), QStringLiteral("no such feature yet"));
}
