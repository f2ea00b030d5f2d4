#pragma once

class TextField;

// Shortens one line with "..." where it would be wider than the room; a shorter one stays as wide as it is.
void fitInto(TextField& line, double room);
