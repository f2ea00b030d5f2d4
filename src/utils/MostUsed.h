#pragma once

#include <algorithm>
#include <memory>
#include <vector>

// What a user takes most, at most 60: by their `uses`, and the latest first among equals. `id` is the member that tells
// the entries apart. Everybody shares them, so they forget the uses together with this list.
template <class Entry, auto id> class MostUsed {
public:
    using Entries = std::vector<std::shared_ptr<Entry>>;

    MostUsed() = default;
    MostUsed(const MostUsed&) = delete;
    MostUsed& operator=(const MostUsed&) = delete;
    ~MostUsed()
    {
        for (const auto& entry : entries)
            entry->uses = 0;
    }

    void count(const std::shared_ptr<Entry>& entry);

    static constexpr std::size_t most = 60;
    Entries entries {};
    bool isAsked = false; // for, in the store
};

template <class Entry, auto id> void MostUsed<Entry, id>::count(const std::shared_ptr<Entry>& entry)
{
    const auto old = std::ranges::find_if(entries, [&](const auto& other) { return (*other).*id == (*entry).*id; });
    if (old != entries.end()) {
        const int uses = ++(*old)->uses;
        const auto place
            = std::find_if(entries.begin(), old, [uses](const auto& other) { return other->uses <= uses; });
        std::rotate(place, old, old + 1);
        return;
    }
    if (entry->uses == 0)
        entry->uses = 1;
    const auto behind
        = std::find_if(entries.rbegin(), entries.rend(), [](const auto& other) { return other->uses > 1; });
    entries.insert(behind.base(), entry);
    if (entries.size() > most)
        entries.pop_back();
}
