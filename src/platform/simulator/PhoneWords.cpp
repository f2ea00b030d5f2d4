/*
 * Looks up the words of the phone's own views in one table, which read() fills from a file and
 * of() searches.
 */
#include "platform/simulator/PhoneWords.h"

#include "platform/Files.h"

#include <QHash>
#include <QRegularExpression>

namespace {
QHash<QString, QString>& words()
{
    static auto* all = new QHash<QString, QString>;
    return *all;
}
}

// "key"="text"; on each line, quotes in the text with a backslash.
void PhoneWords::read(const QString& path)
{
    // The second group steps over a backslash together with the character after it, so \" does not
    // end the text.
    static const QRegularExpression pair(QStringLiteral(R"x("([^"]+)"="((?:[^"\\]|\\.)*)";)x"));
    const QString file = QString::fromUtf8(Files::read(path).value_or(QByteArray()));
    // Words of the earlier language must not linger; if the file can't be read, the keys
    // themselves are shown.
    words().clear();
    for (auto found = pair.globalMatch(file); found.hasNext();) {
        const auto match = found.next();
        words()[match.captured(1)] = match.captured(2).replace(QLatin1String("\\\""), QLatin1String("\""));
    }
}

QString PhoneWords::of(const char* key)
{
    const QString name = QString::fromUtf8(key);
    return words().value(name, name);
}
