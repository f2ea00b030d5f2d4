#pragma once

#include <QString>

class TextField;

// Shortens one line with "..." where it would be wider than the room; a shorter one stays as wide as it is.
void fitInto(TextField& line, double room);

// One line of that width; the field's alignment holds in it, and what finds no room ends in "...".
void setLine(TextField& field, const QString& text, double width);
