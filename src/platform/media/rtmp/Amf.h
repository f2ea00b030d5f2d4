#pragma once

#include <QByteArray>
#include <QJsonArray>

// How media servers write values: numbers, texts, truths, nothing, lists and records.
class Amf {
public:
    static QByteArray write(const QJsonArray& values);
    // Up to the first damaged value.
    static QJsonArray read(const QByteArray& bytes);
};
