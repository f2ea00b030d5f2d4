#pragma once

#include <QString>

// An entry of what the user confirms before he pays, as HTML.
QString summaryEntry(const QString& caption, const QString& value);
// Of who gets the money. However he calls himself, the amount below stays in sight.
QString payeeEntry(const QString& name);
