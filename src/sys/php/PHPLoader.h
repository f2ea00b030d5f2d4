#pragma once

#include "platform/HttpClient.h"
#include "sys/php/PHPRespond.h"

#include <QJsonObject>

#include <optional>

// Sends one request to the API at a time, enciphered unless told otherwise, and reads the reply.
class PHPLoader : public Object {
public:
    struct Call {
        QString url {};
        Answer<PHPRespond> callBack {}; // two frames after the transfer, one after a refusal
        std::optional<QJsonObject> data {};
        QByteArray method = "POST";
        QList<QPair<QByteArray, QByteArray>> headers {};
        bool rawRespond = false; // the reply's text as it is
        bool crypt = true;
    };
    // Does nothing while busy.
    void load(const Call& call);
    bool busy() const { return m_busy; }

    // The caller's own, handed back with the reply.
    void setAdditionalData(const std::shared_ptr<Object>& data) { m_additionalData = data; }
    int getID() const { return m_id; }

    // Nobody waits any more.
    void dispose();

protected:
    void construct() override;

private:
    bool refuse(const Call& call) const;
    void encipher();
    void send(const HttpClient::Fields& fields);
    void onReply(const HttpClient::Reply& reply);
    bool isWanted(int run) const { return m_busy && m_run == run; }

    int m_id = 0;
    int m_run = 0; // what still waits of a disposed request knows itself by it
    bool m_busy = false;
    Call m_call {};
    QString m_session {}; // the key at the time of the call
    QString m_userAgent {}; // names the user who made it, though he may be gone when it leaves
    quint64 m_transfer = 0;
    std::shared_ptr<Object> m_additionalData {};
};
