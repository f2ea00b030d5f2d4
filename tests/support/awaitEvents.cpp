#include "support/awaitEvents.h"

#include <QCoreApplication>
#include <QTimer>

void awaitEvents(int milliseconds)
{
    // processEvents() with a time limit of its own never sleeps.
    QTimer limit;
    limit.setTimerType(Qt::PreciseTimer);
    limit.start(milliseconds);
    QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
}
