#pragma once

#include <QRect>
#include <QString>

// A part of a row to fade in when its picture comes.
struct AnimatedZoneVO {
    QString name {}; // the field of the record whose picture fills it
    QRect rect {}; // in the row
    bool isAnimateImmeliately = false; // the picture was at hand when the element drew
};
