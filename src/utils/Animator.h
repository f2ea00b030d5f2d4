#pragma once

#include "platform/Node.h"

// A pulse: tints an object towards white and back, again and again.
class Animator : public Object {
public:
    explicit Animator(const std::shared_ptr<Node>& target)
        : m_target(target)
    {
    }

    void start();
    void dispose(); // the object keeps its tint

private:
    void rise();
    void fall();
    void show(double amount);

    std::shared_ptr<Node> m_target;
    double m_amount = 0;
};
