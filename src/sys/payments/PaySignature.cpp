/*
 * Turns the fields of a request into a signed list. sign() puts the server's four own fields in
 * place, parameterText() sorts and joins them all, and an HMAC-SHA256 over method, address and
 * that text goes in last. FieldRank sets the order, so a change there changes what is signed.
 */
#include "sys/payments/PaySignature.h"

#include "utils/Digest.h"

#include <QUrl>

#include <algorithm>

namespace {
// By the letters of their names; only names that differ in a number alone stand in its order.
struct FieldRank {
    explicit FieldRank(const QString& name)
    {
        QString digits;
        for (const QChar unit : name) {
            const char16_t code = unit.unicode();
            const bool isDigit = code >= '0' && code <= '9';
            const bool isLetter = (code >= 'A' && code <= 'Z') || (code >= 'a' && code <= 'z');
            if (isLetter || code == '_')
                letters += unit;
            if (isDigit || code == '_')
                digits += unit;
        }
        const QString first = digits.section('_', 0, 0);
        // Digits before the first underscore count: "item2_x" gives 2 and stands before
        // "item10_x", though as text it would come after. Without such digits the number is -1,
        // ahead of 0.
        number = first.isEmpty() ? -1 : first.toLongLong();
    }

    QString letters {};
    qint64 number = -1;

    bool operator<(const FieldRank& other) const
    {
        return letters == other.letters ? number < other.number : letters < other.letters;
    }
};

QByteArray encode(const QString& text) { return QUrl::toPercentEncoding(text); }

QByteArray parameterText(HttpClient::Fields fields)
{
    std::stable_sort(fields.begin(), fields.end(),
        [](const auto& left, const auto& right) { return FieldRank(left.first) < FieldRank(right.first); });
    QByteArrayList pairs;
    for (const auto& [name, value] : fields)
        pairs += encode(name) + '=' + encode(value);
    return pairs.join('&');
}
}

HttpClient::Fields PaySignature::sign(const QByteArray& method, const QString& url, HttpClient::Fields fields,
    const PayServerConfig& server, qint64 time, const QString& nonce)
{
    const HttpClient::Fields own {
        {"session_id", server.PAY_SESSION_ID},
        {"_api_client_id", server.PAY_CLIENT_ID},
        {"_api_timestamp", QString::number(time / 1000)},
        {"_api_nonce", nonce},
    };
    // The server's values win over the caller's fields of the same name, which would otherwise be
    // signed and sent beside them.
    for (const auto& field : own)
        fields.removeIf([&field](const auto& other) { return other.first == field.first; });
    fields += own;

    // The pairs are encoded already and get a second round here: a space is "%20" and then
    // "%2520", and "=" becomes "%3D".
    const QByteArray text = method + '&' + encode(url) + '&' + encode(QString::fromLatin1(parameterText(fields)));
    const QString key = server.PAY_CLIENT_SECRET + '&' + server.PAY_SESSION_ID;
    fields.append({"_api_signature", QString::fromLatin1(Digest::hmacSha256(text, key.toUtf8()).toBase64())});
    return fields;
}
