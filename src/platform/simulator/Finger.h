#pragma once

#include <QPointF>

class Stage;

// The fingers on the screen, by their numbers. A phone reports the first one twice, raw and as the single pointer; when
// it has left, the next to come down takes its place.
class Finger {
public:
    static constexpr int first = 1;

    static void press(Stage& stage, QPointF point, int number = first);
    // A mouse also moves while it is not down.
    static void move(Stage& stage, QPointF point, int number = first);
    static void release(Stage& stage, QPointF point, int number = first);
    // The system takes them all away: for a gesture of its own, or since the app goes to the background.
    static void take(Stage& stage);
};
