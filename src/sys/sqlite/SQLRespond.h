#pragma once

#include <QJsonArray>
#include <QString>

// What one statement of the message database gave.
struct SQLRespond {
    bool error = false;
    QString errorMessage {};
    QJsonArray data {}; // a row each, an object of its columns
    QString id {}; // what the caller gave to know the answer by
    QString query {};
};
