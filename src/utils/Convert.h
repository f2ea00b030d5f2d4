#pragma once

#include <QJsonArray>
#include <QString>

// The one place that reads loosely typed values and rounds numbers.
//
// Servers, peers and stored files write 5, "5" or true for the same thing. An absent key (`Undefined`)
// and a present null differ: toNumber gives NaN for the first and 0 for the second.
class Convert {
public:
    // null, "" and false are 0, true is 1, a text is read as parseNumber does; the rest is NaN.
    static double toNumber(const QJsonValue& value);
    // Both cut the fraction and wrap at 32 bits; what is no number is 0.
    static qint32 toInt32(const QJsonValue& value);
    static quint32 toUint32(const QJsonValue& value);

    // The text form of a text, number or truth value; a null QString for anything else.
    static QString toText(const QJsonValue& value);
    // The value if it is a text, else a null QString.
    static QString asText(const QJsonValue& value);

    // A null text says that there is none, "" is a text.
    static QJsonValue orNull(const QString& text) { return text.isNull() ? QJsonValue() : QJsonValue(text); }

    // Some servers write a list with a gap as an object with the keys "0" and "2".
    static bool isList(const QJsonValue& value);
    static QJsonArray toList(const QJsonValue& value); // empty for what is none

    // Neither absent nor null.
    static bool isPresent(const QJsonValue& value) { return !value.isUndefined() && !value.isNull(); }
    // False for absent, null, false, 0, NaN and ""; so "0" and "false" are true.
    static bool truthy(const QJsonValue& value);
    // 1, "1" and true.
    static bool looseEquals1(const QJsonValue& value);
    // true and "true", but not 1.
    static bool textIsTrue(const QJsonValue& value);

    // Blanks around the number do not count; "" is 0, what is no decimal number is NaN.
    static double parseNumber(const QString& text);
    // The shortest decimal text that reads back as the same number, never with an exponent.
    static QString numberText(double number);

    // Halves go up, also below zero: -2.5 gives -2.
    static double roundHalfUp(double number);
    // Cuts the fraction and wraps at 32 bits; 0 for NaN and infinity.
    static int toInt(double number);
    // For ids and times: cuts the fraction, 0 for NaN; what is too large for a double to count in ones ends there.
    static qint64 toInt64(double number);
};
