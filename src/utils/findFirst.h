#pragma once

#include <QString>

#include <algorithm>

// The first element of a list that fits; a null one when none does.
template <class List, class Fits> typename List::value_type findFirst(const List& list, const Fits& fits)
{
    const auto found = std::find_if(list.begin(), list.end(), fits);
    return found == list.end() ? typename List::value_type() : *found;
}

template <class List> typename List::value_type findByUid(const List& list, const QString& uid)
{
    return findFirst(list, [&](const auto& each) { return each->uid() == uid; });
}
