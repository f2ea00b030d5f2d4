#pragma once

#include <QString>

// The id by which the sender of a payments request knows its reply: the time in milliseconds, never the same twice.
// It stays inside the app. The suffix says who asked: "_inv", "_gift".
QString payCallID(const char* suffix = "");
