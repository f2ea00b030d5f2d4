#pragma once

#include "ServerClient.h"

// An app at one of the payments servers, reduced to signed requests.
class PayClient {
public:
    using Fields = QMap<QString, QString>;

    PayClient(ServerClient& app, const QString& house);

    int signIn(); // with the app's session; gives the error
    void givePassword(const QString& password = "bank123") { call("POST", "session", {{"password", password}}); }

    QJsonValue call(const QByteArray& verb, const QString& path, const Fields& fields = {});
    QJsonValue get(const QString& path, const Fields& fields = {}) { return call("GET", path, fields); }
    int code(const QByteArray& verb, const QString& path, const Fields& fields = {}); // 0 for a success

    QByteArray send(const QByteArray& verb, const QString& path, const Fields& signedFields);
    Fields complete(const QByteArray& verb, const QString& path, Fields fields); // adds what every request carries

    static QString signature(
        const QByteArray& verb, const QString& address, const Fields& fields, const QString& secret);

    QString session; // as it travels

private:
    ServerClient& app;
    const QString house;
    int calls = 0;
};
