#pragma once

#include <QList>
#include <QStringList>

#include <algorithm>
#include <functional>

// Orders of people.
class ArrayUtils {
public:
    // People by name: Cyrillic names first, whatever the case; who has no name is left out. `name` is a
    // member, a getter or a function: sortArray(contacts, &ContactVO::name).
    template <class T, class Name> static QList<T> sortArray(const QList<T>& list, Name name)
    {
        QStringList names;
        for (const T& element : list)
            names += std::invoke(name, element);
        QList<T> sorted;
        for (const int index : orderOf(names))
            sorted += list[index];
        return sorted;
    }

private:
    static QList<int> orderOf(const QStringList& names);
};
