#pragma once

#include "sys/php/PHP.h"
#include "sys/store/FreshRequest.h"

#include <optional>

// A list of the server's that the device keeps with its hash. A round shows what the device has, then asks the server,
// which sends the list only if it has changed. A manager's state derives from it.
class PublishedList {
public:
    void load(); // one round; nothing while another runs
    bool isLoading() const { return m_request && m_request->isUnderWay(); }
    // The server has answered since the last connection.
    bool isFresh() const { return m_request && m_request->isFresh(); }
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
    virtual QJsonValue listIn(const QJsonValue& data) const = 0; // of the server's data; null = nothing has changed
    virtual QList<QJsonValue> partsOf(const QJsonValue& list) const { return {list}; } // some come in several lists
    virtual void build(const QJsonValue& list, bool isStored) = 0;
    virtual void onEnd(End) {}
    // Since the last question. It may have changed back there: "unchanged" would hide that.
    virtual bool hasNews() const { return false; }
    void keep(const QJsonValue& list) const; // in place of the server's own

private:
    bool isList(const QJsonValue& value) const;
    void keepHash(const QString& hash);
    void start(const FreshRequest::Answered& answered);
    void loadHash(const QJsonValue& list, const FreshRequest::Answered& answered);
    void askServer(const FreshRequest::Answered& answered);
    void onReply(const PHPRespond& respond, const FreshRequest::Answered& answered);

    const char* m_listKey;
    const char* m_hashKey;
    std::optional<FreshRequest> m_request {}; // made with the first round: until then the list may be moved
    bool m_isHeld = false;
    QString m_hash {};
};
