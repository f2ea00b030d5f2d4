#pragma once

#include <QString>

// The font size at which a single line fits the room, a little smaller at most: what is still too long is cut.
double fittingSize(const QString& text, double size, double room);
