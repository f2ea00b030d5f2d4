#pragma once

#include "HttpRequest.h"
#include "Options.h"
#include "pay/Books.h"

#include <QJsonValue>
#include <QSet>
#include <functional>

struct Bank;
struct PayCall;
struct PayMethod;

struct PaySession {
    QString user {};
    bool password = false; // the payment password was given in it
};

// A page that asks for a decision. The address of its link "Done" does the work.
struct PayPage {
    QString kind {}; // the last part of its address
    QString heading {}, text {};
    QString user {}; // whose session opens it; anybody's when empty
    QString mark {}; // stands in the address that says "done"
    bool lasting = false; // may be gone through again
    std::function<void()> work {};
};

// One of the two payments servers: it checks each request and finds its method.
class PayServer {
public:
    PayServer(Bank& bank, const PayHouse& house, const PayKeys& keys);

    Books books;

    // Requests below the server's own path.
    HttpReply answer(const HttpRequest& request, const QString& path);

    QString open(const QString& user); // a new session
    PaySession* session(const QString& id);
    void close(const QString& id) { m_sessions.erase(id); }
    void closeAll() { m_sessions.clear(); }
    void checkPassword(Account& account, const QString& password); // after many wrong ones it takes none for a while

    QString address(const PayPage& page); // opens the page

private:
    struct Attempts {
        int wrong = 0;
        qint64 until = 0;
    };

    Bank& m_bank;
    const PayKeys m_keys;
    std::map<QString, PaySession> m_sessions;
    std::map<QString, Attempts> m_attempts;
    std::map<QString, HttpReply> m_replies; // by nonce, since a request that comes twice is done once
    std::map<QString, PayPage> m_pages;

    QStringList count(const QString& verb, const QSet<QString>& paths);
    HttpReply run(const HttpRequest& request, const QString& path);
    HttpReply perform(const PayMethod* method, PayCall& call, const QStringList& names);
    void checkFrame(const HttpRequest& request, const HttpRequest::Fields& fields) const;
    void admit(PayCall& call, int needs);
    HttpReply showPage(const HttpRequest& request, const QString& kind);
};
