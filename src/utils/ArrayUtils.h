#pragma once

#include <QList>
#include <QStringList>

#include <algorithm>
#include <functional>

// Orders of people and languages.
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

    // Records with an `id`, in place; languages that the app does not rank come last.
    template <class T> static QList<T>& sortLanguages(QList<T>& list)
    {
        std::stable_sort(list.begin(), list.end(),
            [](const T& one, const T& other) { return priorityOf(one.id) < priorityOf(other.id); });
        return list;
    }

private:
    static QList<int> orderOf(const QStringList& names);
    static int priorityOf(const QString& language);
};
