/*
 * Signs and sends requests to one payment house through the app's local server. call() passes the
 * fields to complete(), which adds session, client, time and nonce and signs the lot; send() puts
 * the result on the wire, and call() parses the answer. signIn() has to follow the app's own
 * sign-in, because it proves the user by app.key, and its session then goes into later requests.
 */
#include "PayClient.h"

#include "platform/Settings.h"

#include <QCryptographicHash>
#include <QDateTime>
#include <QJsonArray>
#include <QJsonDocument>
#include <QMessageAuthenticationCode>
#include <QUrl>

namespace {
QString setting(const QString& house, const char* name)
{
    return Settings::text((house.toUpper() + name).toLatin1().constData());
}

// Both the signature and the sent request use this form, so they agree on order and escaping: a
// '+' becomes %2B here and %252B in the signed text.
QByteArray formOf(const PayClient::Fields& fields)
{
    QByteArrayList pairs;
    for (auto field = fields.begin(); field != fields.end(); ++field)
        pairs.append(QUrl::toPercentEncoding(field.key()) + '=' + QUrl::toPercentEncoding(field.value()));
    return pairs.join('&');
}
}

PayClient::PayClient(ServerClient& app, const QString& house)
    : app(app)
    , house(house)
{
}

int PayClient::signIn()
{
    const QByteArray word = Settings::text("PAY_TOKEN_WORD").toUtf8();
    const QString key = QString::fromLatin1(QCryptographicHash::hash(word, QCryptographicHash::Md5).toHex());
    const QJsonValue reply = call("POST", "login", {{"bqtoken", ServerClient::crypt(app.key, key)}});
    // Kept already percent-encoded: formOf() escapes it once more, while a page address can take
    // it as it is.
    session = QString::fromLatin1(QUrl::toPercentEncoding(reply["session_id"].toString(), "!*'()"));
    return reply["code"].toInt();
}

// The names of these fields stand in a map in the very order in which they are signed.
QString PayClient::signature(
    const QByteArray& verb, const QString& address, const Fields& fields, const QString& secret)
{
    const QByteArray text = verb + '&' + QUrl::toPercentEncoding(address) + '&'
        + QUrl::toPercentEncoding(QString::fromLatin1(formOf(fields)));
    return QString::fromLatin1(QMessageAuthenticationCode::hash(
        text, (secret + '&' + fields["session_id"]).toUtf8(), QCryptographicHash::Sha256)
                                   .toBase64());
}

PayClient::Fields PayClient::complete(const QByteArray& verb, const QString& path, Fields fields)
{
    const qint64 now = QDateTime::currentMSecsSinceEpoch();
    fields["session_id"] = session;
    fields["_api_client_id"] = setting(house, "_PAY_CLIENT_ID");
    fields["_api_timestamp"] = QString::number(now / 1000);
    // The counter keeps two requests of the same millisecond apart.
    fields["_api_nonce"] = QString::number(now) + QString::number(++calls);
    // Signed last, over the finished fields; the map has no signature entry yet when the text is
    // built.
    fields["_api_signature"]
        = signature(verb, setting(house, "_PAY_API_URL") + path, fields, setting(house, "_PAY_CLIENT_SECRET"));
    return fields;
}

QByteArray PayClient::send(const QByteArray& verb, const QString& path, const Fields& fields)
{
    // Only the address on the wire is local; the signed one comes from the settings.
    const QString address = house + "/api/" + path;
    return verb == "GET" ? app.send(verb, address + '?' + QString::fromLatin1(formOf(fields)))
                         : app.send(verb, address, formOf(fields));
}

QJsonValue PayClient::call(const QByteArray& verb, const QString& path, const Fields& fields)
{
    const QByteArray reply = send(verb, path, complete(verb, path, fields));
    // The brackets let a bare value such as true parse as well; an empty or broken reply leaves no
    // first element and so gives Undefined.
    return QJsonDocument::fromJson('[' + reply + ']').array().first();
}

int PayClient::code(const QByteArray& verb, const QString& path, const Fields& fields)
{
    const QJsonValue reply = call(verb, path, fields);
    // An answer without a code, such as an array or true, counts as 0; only an unreadable one
    // gives -1.
    return reply.isUndefined() ? -1 : reply["code"].toInt();
}
