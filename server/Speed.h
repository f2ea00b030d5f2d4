#pragma once

#include <QtGlobal>

// What the line to the bank carries in a second, in each direction and for all connections together, those of the media
// server too. Any thread may ask.
class Speed {
public:
    enum Direction { ToBank, ToPhones };

    static void set(int bytes); // 0 = any
    static int get();
    // So many bytes set out now: milliseconds until all of them, and what was before them, have gone.
    static int pass(Direction direction, qint64 bytes);
};
