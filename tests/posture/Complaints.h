#pragma once

#include <QStringList>

class Phone;

// What somebody would complain about who reads and uses everything on the screen, in words. He scrolls, and types into
// its fields.
QStringList complaints(Phone& phone);

// Of who only looks.
QStringList complaintsAtFirstSight(Phone& phone);
