/*
 * Writes and reads any JSON value by wrapping it in a list where Qt's documents need one.
 */
#include "utils/Json.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

namespace {
QByteArray compact(const QJsonValue& value)
{
    if (value.isObject())
        return QJsonDocument(value.toObject()).toJson(QJsonDocument::Compact);
    // Qt writes only objects and lists; any value is the one element of a list.
    return QJsonDocument(QJsonArray {value}).toJson(QJsonDocument::Compact).chopped(1).mid(1);
}
}

QString Json::write(const QJsonValue& value) { return QString::fromUtf8(compact(value)); }

QString Json::writeAscii(const QJsonValue& value)
{
    const QString json = write(value);
    QString ascii;
    ascii.reserve(json.size());
    for (const QChar unit : json) {
        if (unit.unicode() <= 126)
            ascii += unit;
        else
            ascii += "\\u" + QString::number(unit.unicode(), 16).rightJustified(4, '0');
    }
    return ascii;
}

QJsonValue Json::parse(const QString& text)
{
    const QJsonArray list = QJsonDocument::fromJson('[' + text.toUtf8() + ']').array();
    // Broken JSON and an empty text give an empty list, and "1,2" gives two elements; none of them
    // is a single value.
    return list.size() == 1 ? list.at(0) : QJsonValue(QJsonValue::Undefined);
}
