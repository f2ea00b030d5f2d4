/*
 * Reads loosely typed JSON values as numbers, texts, lists or truth values, and narrows doubles to
 * integers. Numbers meet in toNumber(), which leaves texts to parseNumber(); the 32-bit readers
 * and looseEquals1() build on it, as textIsTrue() builds on toText(). Nothing here reports an
 * error: what cannot be read becomes NaN, a null text or an empty list, and the integer readers
 * turn NaN into 0.
 */
#include "utils/Convert.h"

#include <QJsonObject>
#include <QLocale>
#include <QMap>

#include <algorithm>
#include <cmath>
#include <limits>

double Convert::toNumber(const QJsonValue& value)
{
    switch (value.type()) {
    case QJsonValue::Null:
        return 0;
    case QJsonValue::Bool:
        return value.toBool() ? 1 : 0;
    case QJsonValue::Double:
        return value.toDouble();
    case QJsonValue::String:
        return parseNumber(value.toString());
    default:
        // Absent values, arrays and objects end here.
        return std::numeric_limits<double>::quiet_NaN();
    }
}

qint32 Convert::toInt32(const QJsonValue& value) { return toInt(toNumber(value)); }

// The detour through the signed type loses nothing: 4294967295 wraps to -1, and the cast makes it
// 4294967295 again.
quint32 Convert::toUint32(const QJsonValue& value) { return static_cast<quint32>(toInt32(value)); }

QString Convert::toText(const QJsonValue& value)
{
    switch (value.type()) {
    case QJsonValue::Bool:
        return value.toBool() ? "true" : "false";
    case QJsonValue::Double:
        return numberText(value.toDouble());
    default:
        return asText(value);
    }
}

QString Convert::asText(const QJsonValue& value) { return value.isString() ? value.toString() : QString(); }

bool Convert::isList(const QJsonValue& value)
{
    const auto isPlace = [](const QString& key) {
        bool isNumber = false;
        key.toUInt(&isNumber);
        return isNumber;
    };
    const QStringList keys = value.toObject().keys();
    // An object without keys passes too, as no key speaks against it, and toList() makes an empty
    // list of it.
    return value.isArray() || (value.isObject() && std::ranges::all_of(keys, isPlace));
}

QJsonArray Convert::toList(const QJsonValue& value)
{
    // Real arrays pass through; toArray() gives an empty array for the rest, such as an object
    // with the key "id".
    if (!value.isObject() || !isList(value))
        return value.toArray();
    // The object hands out its keys in text order, "10" before "2"; the map sorts them as numbers.
    // Gaps close up: the keys "0" and "2" give a list of two.
    QMap<uint, QJsonValue> inOrder;
    const QJsonObject byPlace = value.toObject();
    for (auto each = byPlace.begin(); each != byPlace.end(); ++each)
        inOrder.insert(each.key().toUInt(), each.value());
    QJsonArray list;
    for (const QJsonValue& each : std::as_const(inOrder))
        list.append(each);
    return list;
}

bool Convert::truthy(const QJsonValue& value)
{
    switch (value.type()) {
    case QJsonValue::Bool:
        return value.toBool();
    case QJsonValue::Double:
        return value.toDouble() != 0 && !std::isnan(value.toDouble());
    case QJsonValue::String:
        return !value.toString().isEmpty();
    default:
        // Absent and null are false here, while even an empty list or object is true.
        return value.isObject() || value.isArray();
    }
}

bool Convert::looseEquals1(const QJsonValue& value) { return toNumber(value) == 1; }

bool Convert::textIsTrue(const QJsonValue& value) { return toText(value) == "true"; }

double Convert::parseNumber(const QString& text)
{
    const QString trimmed = text.trimmed();
    if (trimmed.isEmpty())
        return 0;
    bool valid = false;
    const double number = trimmed.toDouble(&valid);
    // Qt also reads "inf" and "nan".
    return valid && std::isfinite(number) ? number : std::numeric_limits<double>::quiet_NaN();
}

QString Convert::numberText(double number)
{
    return std::isnan(number) ? "NaN" : QString::number(number, 'f', QLocale::FloatingPointShortest);
}

double Convert::roundHalfUp(double number) { return std::floor(number + 0.5); }

int Convert::toInt(double number)
{
    if (!std::isfinite(number))
        return 0;
    // Casting a double that is out of range is undefined, so the remainder by 2^32 is taken first.
    // The step through quint32 then wraps: 4294967301 gives 5, and 3000000000 gives -1294967296.
    const double wrapped = std::fmod(std::trunc(number), 4294967296.0);
    return static_cast<int>(static_cast<quint32>(static_cast<qint64>(wrapped)));
}

qint64 Convert::toInt64(double number)
{
    constexpr double most = 9007199254740992; // 2^53
    // NaN is sorted out first because clamping would not remove it; infinities end at plus or
    // minus 2^53 before the cast.
    return std::isnan(number) ? 0 : static_cast<qint64>(std::clamp(number, -most, most));
}
