#include "langs/LangManager.h"

#include <QStringList>

QString LangManager::replace(QStringView place, QString text, const QString& value)
{
    int start = text.indexOf(place);
    return start < 0 ? text : text.replace(start, place.size(), value);
}

QString LangManager::eachFirstCharToUpperCase(const QString& text)
{
    QStringList words = text.split(' ');
    for (QString& word : words)
        word = word.left(1).toUpper() + word.mid(1).toLower();
    return words.join(' ');
}
