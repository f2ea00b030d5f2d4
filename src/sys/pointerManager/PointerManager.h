#pragma once

#include "platform/PointerEvent.h"

class Node;

// Pointer input of views and of the stage. A tap is a press on the target and a release anywhere, when the
// pointer has not gone further than a finger in between. Who adds a handler removes it with the same spelling.
class PointerManager {
public:
    // One for each pair of target and callback; adding it again makes it the last in order.
    static void addTap(Node* target, const PointerHandler& callback);
    static void removeTap(Node* target, const PointerHandler& callback);

    // Capturing listeners hear an event on its way down to the target, before everybody else.
    static void addDown(Node* target, const PointerHandler& callback, bool useCapture = false);
    static void removeDown(Node* target, const PointerHandler& callback, bool useCapture = false);
    static void addUp(Node* target, const PointerHandler& callback);
    static void removeUp(Node* target, const PointerHandler& callback);
    static void addMove(Node* target, const PointerHandler& callback);
    static void removeMove(Node* target, const PointerHandler& callback);
    static void addWheel(Node* target, const PointerHandler& callback);
    static void removeWheel(Node* target, const PointerHandler& callback);
};
