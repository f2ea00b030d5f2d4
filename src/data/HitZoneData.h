#pragma once

#include <QString>

// A rectangle where a tap means something, in the coordinates of the row or view that owns it.
struct HitZoneData {
    QString type {};
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;
    QString action {}; // what the owner gives along with the tap
    QString text {};

    bool contains(int pointX, int pointY) const
    {
        return pointX >= x && pointX <= x + width && pointY >= y && pointY <= y + height;
    }
};
