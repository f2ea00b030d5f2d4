#include "platform/Callback.h"

quint64 callback::nextHandle()
{
    // Small numbers: no method's tag lies at such an address.
    static quint64 last = 0;
    return ++last;
}
