#pragma once

#include <QJsonObject>
#include <QString>

// A record for the log, a line for each field.
QString fieldLines(const QJsonObject& record);
