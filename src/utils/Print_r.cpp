/*
 * Renders a JSON value as an indented tree, prints it to stderr and returns it. `field` writes one
 * entry and hands nested values back to `fields`, one level deeper.
 */
#include "utils/Print_r.h"

#include "platform/Device.h"
#include "utils/Convert.h"

#include <QJsonArray>
#include <QJsonObject>
#include <QTextStream>

namespace {
QString fields(const QJsonValue& object, int level);

QString field(const QString& name, const QJsonValue& value, int level)
{
    // The indent is 1, 4, 7 blanks for levels 0, 1, 2.
    const QString indent(1 + 3 * level, QLatin1Char(' '));
    if (value.isObject() || value.isArray())
        return indent + " OBJECT: " + name + '\n' + fields(value, level + 1) + '\n';
    return indent + name + " = " + (value.isNull() ? "null" : Convert::toText(value)) + '\n';
}

QString fields(const QJsonValue& object, int level)
{
    QString text;
    // For a value of another kind toArray and toObject give empty containers, so at most one of
    // the two loops does anything; a bare number or text prints no fields.
    const QJsonArray list = object.toArray();
    for (int i = 0; i < list.size(); ++i)
        text += field(QString::number(i), list[i], level);
    const QJsonObject record = object.toObject();
    for (auto it = record.begin(); it != record.end(); ++it)
        text += field(it.key(), it.value(), level);
    return text;
}
}

QString Print_r::show(const QJsonValue& object)
{
    // Outside debug builds it ends before the tree is walked.
    if (!Device::facts().debugBuild)
        return "";
    const QString text = "\nPRINT_R\n\n" + fields(object, 0) + "\n\n";
    QTextStream(stderr) << text << Qt::flush;
    return text;
}
