#pragma once

#include "support/LocalServer.h"

#include <QJsonObject>
#include <QNetworkAccessManager>
#include <QTemporaryDir>
#include <QWebSocket>
#include <functional>
#include <memory>

// The local server in a process of its own, and an app reduced to the bare protocol.
class ServerClient {
public:
    ServerClient();
    explicit ServerClient(const ServerClient& host); // another app at the same server

    void restart(); // kills the server and starts it on the same folder
    QString order(const QString& line) { return server->order(line); }

    QString key = "web";

    QJsonValue call(const QString& method, QJsonObject fields = {}); // the whole reply
    QJsonValue data(const QString& method, const QJsonObject& fields = {}) { return call(method, fields)["data"]; }
    QString error(const QString& method, const QJsonObject& fields = {});
    void signIn(const QString& phone = "41791234567");

    QByteArray get(const QString& query);
    QByteArray send(const QByteArray& verb, const QString& query, const QByteArray& form = {});
    QJsonValue upload(const QMap<QString, QString>& fields, const QByteArray& chunk);

    void connectSocket();
    void send(const QString& method, const QJsonObject& data);
    QJsonValue packet(const QString& method); // waits for the next one with this method

    static QString crypt(const QString& text, const QString& key); // as texts of chats are

private:
    QTemporaryDir folder;
    std::unique_ptr<LocalServer> server;
    QNetworkAccessManager network;
    QWebSocket socket;
    QList<QJsonObject> packets;
    int port = 0;

    explicit ServerClient(int port);
    void start();
    QByteArray finish(QNetworkReply* reply);
    QNetworkRequest request(const QString& query = {}) const;
    static bool wait(const std::function<bool()>& done);
};
