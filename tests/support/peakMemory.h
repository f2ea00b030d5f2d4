#pragma once

#include <sys/resource.h>

// The most that this process has held at once, in MB. Sanitizers keep some of what was freed.
inline long peakMemory()
{
#ifdef __SANITIZE_ADDRESS__
    constexpr long kept = 256;
#else
    constexpr long kept = 0;
#endif
    rusage usage {};
    getrusage(RUSAGE_SELF, &usage);
    return usage.ru_maxrss / 1024 - kept;
}
