#pragma once

#include "sys/php/PHP.h"

// A list of the server's that the device keeps with its hash. A round shows what the device has, then asks the server,
// which sends the list only if it has changed. A manager's state derives from it.
class PublishedList {
public:
    void load(); // one round; nothing while another runs
    bool isLoading() const { return m_isLoading; }
    bool isHeld() const { return m_isHeld; } // there is a whole list, stored or from the server

    // Every record names its subject. A damaged list does not say what has gone, and its hash is not kept: the server
    // would take the list for known.
    static bool isSound(const QJsonValue& list);

protected:
    enum class End { Failed, Unchanged, Changed };

    PublishedList(const char* listKey, const char* hashKey)
        : m_listKey(listKey)
        , m_hashKey(hashKey)
    {
    }
    ~PublishedList() = default;

    virtual void ask(const PHP::Reply& reply, const QString& hash) = 0;
    virtual QJsonValue listIn(const QJsonValue& data) const = 0; // of the server's data; no list = nothing has changed
    virtual void build(const QJsonValue& list, bool isStored) = 0;
    virtual void onEnd(End) {}
    void keep(const QJsonValue& list) const; // in place of the server's own

private:
    void loadHash(const QJsonValue& list);
    void askServer();
    void onReply(const PHPRespond& respond);

    const char* m_listKey;
    const char* m_hashKey;
    bool m_isLoading = false;
    bool m_isHeld = false;
    QString m_hash {};
};
