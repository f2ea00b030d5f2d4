#pragma once

#include <QSizeF>

class LiveVideo;

// Turns a live picture by quarters and puts it, in its own proportions, to its parent's origin: so wide on the screen.
// Gives its height there.
double layTurned(LiveVideo& video, QSizeF picture, int turn, double width);
