#pragma once

#include <QString>

// An entry of what the user confirms before he pays, as HTML.
QString summaryEntry(const QString& caption, const QString& value);
