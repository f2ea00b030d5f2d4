#pragma once

#include <QString>

// The digits of a number with its calling code, however people write it: "+41 79 ...", "0041 79 ..." or, at home,
// "079 ..." and "(415) 555-...".
QString phoneWithCode(const QString& written);
