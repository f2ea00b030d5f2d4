/*
 * Remembers for each direction when the line will be free again, and queues new bytes behind that
 * moment. One mutex guards these times and the speed.
 */
#include "Speed.h"

#include <QDeadlineTimer>
#include <QMutex>

namespace {
QMutex mutex;
int speed = 0;
qint64 freeAt[2] {}; // in microseconds, by direction
}

void Speed::set(int bytes)
{
    const QMutexLocker locker(&mutex);
    speed = qMax(0, bytes);
    freeAt[ToBank] = freeAt[ToPhones] = 0;
}

int Speed::get()
{
    const QMutexLocker locker(&mutex);
    return speed;
}

int Speed::pass(Direction direction, qint64 bytes)
{
    const QMutexLocker locker(&mutex);
    if (speed == 0)
        return 0;
    const qint64 now = QDeadlineTimer::current(Qt::PreciseTimer).deadlineNSecs() / 1000;
    // At 1000 bytes a second, 500 bytes on an idle line take 500 ms; 500 more at the same moment
    // get 1000.
    freeAt[direction] = qMax(now, freeAt[direction]) + bytes * 1'000'000 / speed;
    return int((freeAt[direction] - now) / 1000);
}
