/*
 * Builds request addresses whose values are percent-encoded, recognises addresses by their text,
 * and strips keys from what goes to the log.
 */
#include "utils/Urls.h"

#include <QRegularExpression>
#include <QUrl>

// The base must not have a query yet, as the first field always brings the "?". Names are written
// as they are; only values are encoded.
QString Urls::build(const QString& base, std::initializer_list<Field> query)
{
    QString address = base;
    char separator = '?';
    for (const auto& [name, value] : query) {
        address += QLatin1Char(separator) + QLatin1String(name) + '=' + encode(value);
        separator = '&';
    }
    return address;
}

QString Urls::file(const QString& server, const QString& key, const QString& uid)
{
    return build(server, {{"method", "files.get"}, {"key", key}, {"uid", uid}});
}

// Relies on the method being the first field that file() passes to build.
bool Urls::isFile(const QString& address) { return address.contains(QLatin1String("?method=files.get")); }

bool Urls::isWeb(const QString& address)
{
    return address.startsWith(QLatin1String("https://"), Qt::CaseInsensitive)
        || address.startsWith(QLatin1String("http://"), Qt::CaseInsensitive);
}

QString Urls::encode(const QString& value) { return QString::fromLatin1(QUrl::toPercentEncoding(value, ",:@")); }

QString Urls::encodeForProxy(const QString& address)
{
    static const QString kept = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789@*_+-./";
    QString encoded;
    // Works on UTF-16 units: "é" becomes "%E9", "я" becomes "%u044F", and an emoji becomes two
    // codes.
    for (const QChar unit : address) {
        const QString code = QString::number(unit.unicode(), 16).toUpper();
        if (kept.contains(unit))
            encoded += unit;
        else if (unit.unicode() > 255)
            encoded += "%u" + code.rightJustified(4, '0');
        else
            encoded += '%' + code.rightJustified(2, '0');
    }
    return encoded;
}

QString Urls::forLog(const QString& text)
{
    // An address within another one's query has its "=" and "&" encoded, once for each level.
    static const QRegularExpression keys(
        R"(((?:key|sid)(?:=|%(?:25)*3D))(?:(?!%(?:25)*26)[^&#\s"'<>])*)", QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression pictureKey(R"((?:\[|%(?:25)*5B)~~!!!~~.*)",
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::DotMatchesEverythingOption);
    // Names stay and values go: "key=abc&uid=5" becomes "key=&uid=5". From a picture key on,
    // everything to the end of the text is dropped.
    return QString(text).remove(pictureKey).replace(keys, "\\1");
}
