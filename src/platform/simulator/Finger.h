#pragma once

#include <QPointF>

class Stage;

// The first finger on the screen: a phone reports it twice, raw and as the single pointer.
class Finger {
public:
    static void press(Stage& stage, QPointF point);
    static void move(Stage& stage, QPointF point);
    static void release(Stage& stage, QPointF point);
};
