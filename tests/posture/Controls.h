#pragma once

#include "platform/Node.h"

#include <QRectF>
#include <vector>

class Stage;

// A button that is switched on, or a field.
struct Control {
    std::shared_ptr<Node> node {};
    QRectF box {};
    QRectF window {}; // the part of the stage in which it may lie

    // In a low window one taps what can be seen of it.
    bool isInView() const;
    bool isField() const;
    QString name() const; // its words and its place
};

// What the stage offers to a finger: nothing that lies under a dialog's dark ground.
struct Controls {
    explicit Controls(Stage& stage);

    std::vector<Control> all {};
    std::vector<std::shared_ptr<Node>> windows {}; // in which something may be scrolled

private:
    void add(const std::shared_ptr<Node>& node, QRectF window, Stage& stage);
};

// The part of the stage above the keyboard.
QRectF freePart(const Stage& stage);
