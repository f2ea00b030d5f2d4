#pragma once

#include "sys/store/Store.h"

// A list as the server last sent it, kept over restarts with its hash: asked with that, the server sends only news.
class PublishedList {
public:
    constexpr PublishedList(const char* listKey, const char* hashKey)
        : m_listKey(listKey)
        , m_hashKey(hashKey)
    {
    }

    void save(const QJsonValue& list, const QString& hash) const;
    // The list, null when there is none, and its hash; no answer once the session has ended.
    void load(const Answer<QJsonValue, QString>& loaded) const;

    // Every record names its subject. A damaged list does not say what has gone, and its hash is not to be kept: the
    // server would take it for known.
    static bool isSound(const QJsonArray& list);

private:
    const char* m_listKey;
    const char* m_hashKey;
};
