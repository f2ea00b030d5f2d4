#pragma once

#include <QJsonValue>
#include <QMap>
#include <QString>

// The bad days of a server, ordered at the console.
struct Faults {
    bool silent = false; // takes everything, answers nothing
    bool nonsense = false; // answers requests with what is no JSON
    int slowness = 0; // milliseconds before each answer and packet
    QString refusal {}; // reason that meets the next new message
    QMap<QString, QString> errors {}; // next error of a method
    QMap<QString, QJsonValue> answers {}; // next data of a method
};
