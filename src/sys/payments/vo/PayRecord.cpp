/*
 * Reads fields of a JSON record by name and builds records from what the server sends, with list()
 * dropping each element that of() refuses.
 */
#include "sys/payments/vo/PayRecord.h"

#include "utils/Convert.h"

#include <QJsonArray>
#include <QRegularExpression>
#include <QUrl>

bool PayRecord::has(const char* name) const { return Convert::isPresent(value(name)); }

QString PayRecord::text(const char* name) const
{
    const QString text = Convert::toText(value(name));
    // The result is never a null string, only an empty one.
    return text.isNull() ? QStringLiteral("") : text;
}

QString PayRecord::message() const
{
    // QUrl does not know the form %uXXXX, so these symbols are decoded here and the stretches
    // between them by QUrl: "%u20AC%205" becomes "€ 5".
    static const QRegularExpression wideSymbol("%u([0-9A-Fa-f]{4})");
    const QString encoded = text("MESSAGE");
    const auto decoded = [&encoded](qsizetype from, qsizetype to) {
        return QUrl::fromPercentEncoding(encoded.mid(from, to - from).toUtf8());
    };
    QString message;
    qsizetype from = 0;
    for (const auto& match : wideSymbol.globalMatch(encoded)) {
        // One match is one UTF-16 unit; a symbol that needs two arrives as two matches in a row,
        // which join when appended.
        message += decoded(from, match.capturedStart()) + QChar(match.captured(1).toUShort(nullptr, 16));
        from = match.capturedEnd();
    }
    // Without a match, from is still 0 and the whole text is decoded here.
    return message + decoded(from, encoded.size());
}

double PayRecord::number(const char* name) const { return Convert::toNumber(value(name)); }

std::shared_ptr<PayRecord> PayRecord::of(const QJsonValue& value)
{
    return value.isObject() ? make<PayRecord>(value.toObject()) : nullptr;
}

PayRecords PayRecord::list(const QJsonValue& values)
{
    PayRecords records;
    for (const QJsonValue value : Convert::toList(values))
        if (const auto record = of(value))
            records.push_back(record);
    return records;
}
