#pragma once

#include <QString>

// Somebody's text, such as a name, for a place within the app's own: whichever way it is written, the words and amounts
// around it keep their order, and it begins no line that looks like theirs. Not for what is stored, or shown alone.
QString isolated(const QString& text);
