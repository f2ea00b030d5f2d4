#include "sys/applicationError/ApplicationErrors.h"

#include "platform/Device.h"
#include "sys/applicationError/ApplicationError.h"

#if __has_include(<execinfo.h>)
#include <execinfo.h>
#endif

namespace {
// The first errors tell the most: later ones follow from them.
constexpr std::size_t mostErrors = 51;

std::vector<ApplicationErrorData>& errors()
{
    static auto* list = new std::vector<ApplicationErrorData>;
    return *list;
}

#if __has_include(<execinfo.h>)
QString callStack()
{
    void* frames[32];
    const int count = backtrace(frames, 32);
    char** names = backtrace_symbols(frames, count);
    QString text;
    for (int i = 1; names && i < count; ++i)
        text += QString::fromLocal8Bit(names[i]) + QLatin1Char('\n');
    free(names);
    return text;
}
#else
QString callStack() { return {}; }
#endif
}

void ApplicationErrors::add(const QString& details)
{
    if (Device::facts().debugBuild)
        throw ApplicationError(details);
    if (errors().size() < mostErrors)
        errors().push_back({details, callStack()});
}

const std::vector<ApplicationErrorData>& ApplicationErrors::collected() { return errors(); }
