/*
 * Plays an app against a local server, over HTTPS calls and a WebSocket. call() enciphers a JSON
 * request, finish() waits for the reply, and data() and error() pick parts of it; signIn() stores
 * the key that later calls send. Socket messages are collected in packets as they arrive and taken
 * out by packet(). Everything runs in one thread, so waiting means running the event loop until a
 * condition holds.
 */
#include "ServerClient.h"

#include "support/awaitEvents.h"

#include <QDeadlineTimer>
#include <QHttpMultiPart>
#include <QJsonDocument>
#include <QNetworkReply>
#include <QSslConfiguration>
#include <QUrlQuery>

namespace {
const QString digits = "y52F4ZBOw6UrRMSaPWiCh9lzqGuVL1e8xkdocEtJ3vjXDAHgfKmnNI0TspYbQ7";

// Puts the 32-character key in front and then writes two base-62 digits per character. With '{'
// (123) and the key's '0' (48) the sum is 171 = 2 * 62 + 47, so digits 2 and 47 follow. The result
// is letters and numbers only and fits into a form without escaping.
QString enciphered(const QString& text)
{
    const QString key = "0123456789abcdefghijABCDEFGHIJxy";
    QString result = key;
    for (qsizetype i = 0; i < text.size(); ++i) {
        const int sum = text[i].unicode() + key[i % key.size()].unicode();
        result += digits[sum / 62];
        result += digits[sum % 62];
    }
    return result;
}
}

ServerClient::ServerClient(int port)
    : socket("BrasquenMobile")
    , port(port)
{
    // The lambda keeps this, so the object has to stay where it was built.
    QObject::connect(&socket, &QWebSocket::textMessageReceived, &socket,
        [this](const QString& text) { packets.append(QJsonDocument::fromJson(text.toUtf8()).object()); });
}

// Not a copy: a second app with its own key, socket and packets that shares only the port. Its
// server pointer stays null, so orders go through the host.
ServerClient::ServerClient(const ServerClient& host)
    : ServerClient(host.port)
{
}

ServerClient::ServerClient()
    : ServerClient(0)
{
    start();
}

void ServerClient::start()
{
    server = std::make_unique<LocalServer>(QStringList {}, folder.path());
    port = server->port();
    server->tell("expect"); // what it refuses is what is tested

    // The certificate is read once the server is up. The default covers the network manager and
    // clients built later, while the socket already exists and needs its own setting.
    QSslConfiguration trust = QSslConfiguration::defaultConfiguration();
    trust.setCaCertificates(QSslCertificate::fromPath(folder.filePath("ca.pem")));
    QSslConfiguration::setDefaultConfiguration(trust);
    socket.setSslConfiguration(trust);
    // After a restart, kept connections would still lead to the old server.
    network.clearConnectionCache();
}

void ServerClient::restart()
{
    socket.abort();
    // The old server must be gone before start() opens the same folder; the assignment there would
    // build the new one first.
    server.reset();
    start();
}

// Gives up after 15 seconds and reports whether the condition holds. The condition is asked once
// more at the end, so it must bear being called again after success.
bool ServerClient::wait(const std::function<bool()>& done)
{
    for (QDeadlineTimer deadline(15000); !deadline.hasExpired() && !done();)
        awaitEvents(20);
    return done();
}

QNetworkRequest ServerClient::request(const QString& query) const
{
    // The query goes in last, so that percent signs in it are not taken for place markers.
    return QNetworkRequest(QUrl(QString("https://localhost:%1/%2").arg(port).arg(query)));
}

// Takes over the reply and deletes it later. A failed request gives the error text instead of a
// body, which then parses as no JSON at all.
QByteArray ServerClient::finish(QNetworkReply* reply)
{
    wait([&] { return reply->isFinished(); });
    reply->deleteLater();
    return reply->error() == QNetworkReply::NoError ? reply->readAll() : reply->errorString().toUtf8();
}

QJsonValue ServerClient::call(const QString& method, QJsonObject fields)
{
    fields["method"] = method;
    fields["key"] = key;
    QNetworkRequest post = request();
    post.setHeader(QNetworkRequest::ContentTypeHeader, "application/x-www-form-urlencoded");
    const QString body = QString::fromUtf8(QJsonDocument(fields).toJson(QJsonDocument::Compact));
    return QJsonDocument::fromJson(finish(network.post(post, "cdata=" + enciphered(body).toLatin1()))).object();
}

QString ServerClient::error(const QString& method, const QJsonObject& fields)
{
    // A success has an empty message; "no reply" stands for an answer without any.
    return call(method, fields)["status"]["errorMsg"].toString("no reply");
}

// Starts again as a guest, and asks for a code first because checkCode refuses one that wasn't
// requested.
void ServerClient::signIn(const QString& phone)
{
    key = "web";
    call("auth.requestCode", {{"phone", phone}});
    key = data("auth.checkCode", {{"phone", phone}, {"code", "123456"}})["authKey"].toString();
}

QByteArray ServerClient::get(const QString& query) { return finish(network.get(request(query))); }

QByteArray ServerClient::send(const QByteArray& verb, const QString& query, const QByteArray& form)
{
    QNetworkRequest call = request(query);
    if (!form.isEmpty())
        call.setHeader(QNetworkRequest::ContentTypeHeader, "application/x-www-form-urlencoded");
    return finish(network.sendCustomRequest(call, verb, form));
}

// Adds the key, which must not be empty, and writes base-62 digits. Sums from 3844 on need a third
// digit, announced by '-', which is not among the digits. For '€' (8364) with key 'a' (97) the sum
// is 8461 = 2 * 3844 + 12 * 62 + 29, giving '-' and digits 2, 12, 29.
QString ServerClient::crypt(const QString& text, const QString& key)
{
    QString result;
    for (qsizetype i = 0; i < text.size(); ++i) {
        const int sum = text[i].unicode() + key[i % key.size()].unicode();
        if (sum >= 62 * 62)
            result += '-' + QString(digits[sum / (62 * 62)]);
        result += digits[sum / 62 % 62];
        result += digits[sum % 62];
    }
    return result;
}

QJsonValue ServerClient::upload(const QMap<QString, QString>& fields, const QByteArray& chunk)
{
    auto* form = new QHttpMultiPart(QHttpMultiPart::FormDataType);
    const auto append = [&](const QString& disposition, const QByteArray& body) {
        QHttpPart part;
        part.setHeader(QNetworkRequest::ContentDispositionHeader, "form-data; " + disposition);
        part.setBody(body);
        form->append(part);
    };
    for (auto field = fields.begin(); field != fields.end(); ++field)
        append("name=\"" + field.key() + "\"", field.value().toUtf8());
    append("name=\"key\"", key.toUtf8());
    append("name=\"chunk\"; filename=\"chunk.data\"", chunk);
    QNetworkReply* reply = network.post(request(), form);
    // The form has to outlive the upload, and as the reply's child it is deleted with it.
    form->setParent(reply);
    return QJsonDocument::fromJson(finish(reply)).object();
}

void ServerClient::connectSocket()
{
    // Packets of an earlier connection must not answer for this one.
    packets.clear();
    socket.open(QUrl("wss://localhost:" + QString::number(port)));
    // A message can be sent only once the connection stands.
    wait([&] { return socket.state() == QAbstractSocket::ConnectedState; });
    send("auth", {{"authKey", key}});
}

void ServerClient::send(const QString& method, const QJsonObject& data)
{
    socket.sendTextMessage(QString::fromUtf8(QJsonDocument({{"method", method}, {"data", data}}).toJson()));
}

// Takes packets in order of arrival and drops those with other methods, so tests must ask in the
// order in which packets come. A timeout gives an empty object.
QJsonValue ServerClient::packet(const QString& method)
{
    QJsonObject result;
    wait([&] {
        while (!packets.isEmpty() && result.isEmpty())
            if (const QJsonObject next = packets.takeFirst(); next["method"] == method)
                result = next;
        return !result.isEmpty();
    });
    return result;
}
