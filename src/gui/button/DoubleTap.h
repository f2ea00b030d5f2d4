#pragma once

#include <memory>

class Node;

// The second of two quick taps is for the button that took the first. When that has gone, with its dialog or for
// another button, what has come in its place does not hear the tap.
class DoubleTap {
public:
    static void began(const std::shared_ptr<Node>& button);
    static void forget();
};
