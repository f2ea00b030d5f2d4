/*
 * Either hands an answer back untouched or breaks it, at the level of bytes or of JSON values.
 * Damage::of decides which; for values, JsonDamage walks down from the top at random, changes one
 * place and rebuilds the containers around it on the way back. Both draw from the same generator,
 * so the result depends on the seed and on the earlier draws: adding, dropping or reordering a
 * draw changes the damage that follows.
 */
#include "Damage.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

namespace {
constexpr int spared = 2; // of three answers
constexpr int mostChanges = 4;
constexpr int deepest = 12;

class JsonDamage {
public:
    explicit JsonDamage(QRandomGenerator& dice)
        : m_dice(dice)
    {
    }

    QJsonValue somewhereIn(const QJsonValue& value, int depth = 0)
    {
        // The first two levels are entered without a throw; below them one throw in four stops
        // here and replaces the whole container.
        const bool goesDeeper = depth < 2 || m_dice.bounded(4) > 0;
        if (goesDeeper && depth < deepest && value.isObject() && !value.toObject().isEmpty())
            return inObject(value.toObject(), depth);
        if (goesDeeper && depth < deepest && value.isArray() && !value.toArray().isEmpty())
            return inArray(value.toArray(), depth);
        return otherThan(value);
    }

private:
    QJsonValue inObject(QJsonObject object, int depth)
    {
        const QStringList names = object.keys();
        const QString& name = names[m_dice.bounded(names.size())];
        if (depth > 0 && m_dice.bounded(8) == 0)
            object.remove(name);
        else
            object[name] = somewhereIn(object[name], depth + 1);
        return object;
    }

    QJsonValue inArray(QJsonArray array, int depth)
    {
        // The array has at least one element, as somewhereIn checked. Of ten throws one removes an
        // element, one doubles it and eight go deeper.
        const auto index = m_dice.bounded(array.size());
        const int way = m_dice.bounded(10);
        if (way == 0)
            array.removeAt(index);
        else if (way == 1)
            array.insert(index, QJsonValue(array[index]));
        else
            array[index] = somewhereIn(array[index], depth + 1);
        return array;
    }

    QJsonValue otherThan(const QJsonValue& value)
    {
        // Some are made from the value itself: 5 may become "5", 5000000 or -5, and "abcd" may
        // become "ab". A pick can equal the old value, so a change may change nothing.
        const QJsonValue others[] = {{}, true, false, 0, -1, 1.5, 2147483648.0, -9007199254740993.0, 1e300, "", "0",
            "-1", "NaN", "1e999", "null", "<b>&nbsp;</b>", "../../x", "%s%n%1", QString(QChar(0xD800)),
            QString(70'000, 'W'), QString(200, QChar(0x202E)), QJsonArray(), QJsonObject(), QJsonArray {{}, {}},
            QJsonArray {QJsonArray {QJsonArray()}}, QJsonObject {{"uid", QJsonObject()}, {"id", "x"}},
            QJsonArray {value}, value.toVariant().toString(), value.toDouble() * 1e6, -value.toDouble(),
            value.toString().left(value.toString().size() / 2)};
        return others[m_dice.bounded(int(std::size(others)))];
    }

    QRandomGenerator& m_dice;
};
}

QByteArray Damage::of(const QByteArray& answer)
{
    if (m_dice.bounded(3) < spared || answer.isEmpty())
        return answer;
    const QJsonDocument json = QJsonDocument::fromJson(answer);
    // What isn't JSON can only be damaged as bytes; one in sixteen of the JSON answers is treated
    // so too.
    if (json.isNull() || m_dice.bounded(16) == 0) {
        QByteArray bytes = answer;
        const auto place = m_dice.bounded(bytes.size());
        if (m_dice.bounded(2) == 0)
            bytes.truncate(place);
        else
            bytes[place] = char(m_dice.bounded(256));
        return bytes;
    }
    QJsonValue value = json.isArray() ? QJsonValue(json.array()) : QJsonValue(json.object());
    for (int changes = 1 + m_dice.bounded(mostChanges); changes > 0; --changes)
        value = JsonDamage(m_dice).somewhereIn(value);
    // Alone it would be no document.
    const QByteArray list = QJsonDocument(QJsonArray {value}).toJson(QJsonDocument::Compact);
    // Strips the brackets of the list again: ["x"] becomes "x".
    return list.mid(1, list.size() - 2);
}
