/*
 * Names the back screen for the log; null when none is set.
 */
#include "vo/screen/ScreenData.h"

QString ScreenData::describe() const
{
    return backScreen ? QStringLiteral("back to ") + backScreen->name() : QString();
}
