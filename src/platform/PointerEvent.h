#pragma once

#include "platform/Callback.h"

#include <QPointF>

class Node;

enum class PointerKind {
    Down,
    Up,
    Move,
    Wheel,
    TouchBegin, // raw fingers, beside the single pointer made from the first one
    TouchMove,
    TouchEnd,
};

// On its way: from the stage down to the target in the capture phase, then at the target and up again.
struct PointerEvent {
    PointerKind kind = PointerKind::Move;
    QPointF stage {}; // where, in stage pixels
    std::shared_ptr<Node> target {}; // the topmost object there
    double delta = 0; // wheel: lines, positive = away from the user
    int touchId = 0; // the finger's number

    // Nobody hears it any more, not even later listeners of the same object.
    void stop() { stopped = true; }
    bool stopped = false;
    // Up, TouchEnd: the system has taken the finger away, for a gesture of its own or another app. Who waits for the
    // finger's end lets go; nobody makes a tap, a swipe or anything else of it.
    bool isTaken = false;
};

using PointerHandler = Callback<PointerEvent&>;
