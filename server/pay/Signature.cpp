/*
 * Computes a request's signature: an HMAC-SHA256 in base64 over verb, address and sorted fields,
 * keyed with the client secret and the session id.
 */
#include "pay/Signature.h"

#include <QMessageAuthenticationCode>
#include <QRegularExpression>
#include <QUrl>
#include <algorithm>

namespace {
// Fields stand in the order of their letters, lists in the order of their numbers.
std::pair<QString, int> rankOf(const QString& name)
{
    static const QRegularExpression notLetters("[^A-Za-z_]");
    static const QRegularExpression notDigits("[^0-9_]");
    QString letters = name;
    QString digits = name;
    letters.remove(notLetters);
    digits.remove(notDigits);
    // "item[10]" ranks as "item" with 10 and so comes after "item[2]", which plain text order
    // would turn round. "to_2" leaves "_2", which counts as no number and gives -1.
    const bool hasNumber = !digits.isEmpty() && digits.front() != '_';
    return {letters, hasNumber ? digits.section('_', 0, 0).toInt() : -1};
}

QByteArray encoded(const QString& text) { return QUrl::toPercentEncoding(text); }
}

QString Signature::of(
    const HttpRequest& request, const QString& address, const HttpRequest::Fields& fields, const QString& clientSecret)
{
    QStringList names = fields.keys();
    // The signature cannot cover itself, so its own field is left out.
    names.removeAll("_api_signature");
    std::ranges::stable_sort(names, {}, rankOf);
    QByteArrayList pairs;
    for (const QString& name : names)
        pairs.append(encoded(name) + '=' + encoded(fields[name]));
    // Names and values are encoded twice, alone and then as joined text: a space ends up as
    // "%2520".
    const QByteArray text = request.verb + '&' + encoded(address) + '&' + encoded(QString::fromLatin1(pairs.join('&')));
    const QString key = clientSecret + '&' + fields["session_id"];
    return QString::fromLatin1(
        QMessageAuthenticationCode::hash(text, key.toUtf8(), QCryptographicHash::Sha256).toBase64());
}
