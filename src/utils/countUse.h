#pragma once

#include <algorithm>
#include <memory>
#include <vector>

// Counts a use of an entry in a list of the most used ones: by their `uses`, and the latest first among equals.
// Entries are told apart by the member named.
template <class Entry, class Id>
void countUse(
    std::vector<std::shared_ptr<Entry>>& recent, const std::shared_ptr<Entry>& entry, Id Entry::*id, std::size_t most)
{
    const auto old = std::ranges::find_if(recent, [&](const auto& other) { return (*other).*id == (*entry).*id; });
    if (old != recent.end()) {
        const int uses = ++(*old)->uses;
        const auto place = std::find_if(recent.begin(), old, [uses](const auto& other) { return other->uses <= uses; });
        std::rotate(place, old, old + 1);
        return;
    }
    if (entry->uses == 0)
        entry->uses = 1;
    const auto behind = std::find_if(recent.rbegin(), recent.rend(), [](const auto& other) { return other->uses > 1; });
    recent.insert(behind.base(), entry);
    if (recent.size() > most)
        recent.pop_back();
}

template <typename Entry> void forgetUses(std::vector<std::shared_ptr<Entry>>& recent)
{
    for (const auto& entry : recent)
        entry->uses = 0;
    recent.clear();
}
