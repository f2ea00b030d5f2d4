#include "sys/auth/SessionEnd.h"

#include "sys/auth/Auth.h"

#include <utility>
#include <vector>

namespace {
int ends = 0;

std::vector<std::function<void()>>& records()
{
    static auto& records = *new std::vector<std::function<void()>>;
    return records;
}
}

void SessionEnd::come()
{
    // What is begun from now on, the login screen too, belongs to the next session.
    ++ends;
    Auth::S_NEED_AUTHORIZATION.invoke();
    empty();
}

int SessionEnd::count() { return ends; }

void SessionEnd::then(std::function<void()> empty) { records().push_back(std::move(empty)); }

void SessionEnd::empty()
{
    for (const auto& emptyOne : std::exchange(records(), {}))
        emptyOne();
}
