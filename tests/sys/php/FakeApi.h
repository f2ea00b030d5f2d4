#pragma once

#include <QHash>
#include <QJsonObject>
#include <QTcpServer>

// Takes what the app sends, as it comes, and answers what it is told to. The settings point at it.
class FakeApi {
public:
    FakeApi();

    struct Request {
        QByteArray head {};
        QByteArray body {};

        // The parameters of an enciphered call.
        QJsonObject parameters() const;
        QHash<QString, QString> fields() const;
        QByteArray header(const QByteArray& name) const;
    };
    QList<Request> requests {};
    bool hangsUp = false; // instead of an answer
    int status = 200;
    QByteArray answer = R"({"status":{"error":false},"data":null})";

private:
    void take(QTcpSocket& socket, QByteArray& bytes);

    QTcpServer m_server {};
};
