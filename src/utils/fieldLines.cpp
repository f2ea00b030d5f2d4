/*
 * Writes each member as an indented "name:  value" line; an empty record gives an empty text.
 */
#include "utils/fieldLines.h"

#include "utils/Convert.h"

#include <QStringList>

QString fieldLines(const QJsonObject& record)
{
    QStringList lines;
    for (auto field = record.begin(); field != record.end(); ++field)
        lines += "\t\t" + field.key() + ":  " + Convert::toText(field.value());
    return lines.join('\n');
}
