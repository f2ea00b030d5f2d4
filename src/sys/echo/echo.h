#pragma once

#include <QString>

// The log of the whole app: who, what, with which data. Never pass a secret: the newest lines leave the device
// in crash reports.
void echo(const QString& target, const QString& method, const QString& data = {}, bool error = false);
