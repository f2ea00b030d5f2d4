#pragma once

#include <sys/resource.h>

// The most that this process has held at once, in MB.
inline long peakMemory()
{
    rusage usage {};
    getrusage(RUSAGE_SELF, &usage);
    return usage.ru_maxrss / 1024;
}
