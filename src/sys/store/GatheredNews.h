#pragma once

#include "platform/Object.h"

#include <QSet>
#include <QString>

// News of a list that others tell. Anybody may tell any number of them, so they only name what to ask the server for:
// within a second the few are fetched one by one, and for many the whole list.
class GatheredNews : public Object {
public:
    struct List {
        void (*fetch)(const QString& uid);
        void (*load)();
        bool (*isLoading)();
    };

    explicit GatheredNews(const List& list)
        : m_list(list)
    {
    }
    void add(const QString& uid);

private:
    void fetch();

    List m_list;
    QSet<QString> m_uids {};
};
