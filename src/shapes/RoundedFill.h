#pragma once

#include "platform/Graphics.h"

class Node;

// Pictures and progress inside rounded corners; a mask can only cut to a box. The corner is that of
// Graphics::drawRoundRect: as large as the box, it gives a circle.
class RoundedFill {
public:
    // The picture fills the whole box, from its upper left corner on.
    static void picture(Graphics& graphics, const std::shared_ptr<Pixels>& picture, const QRectF& box, double corner);
    // The same, square below.
    static void header(Graphics& graphics, const std::shared_ptr<Pixels>& picture, const QRectF& box, double corner);
    // What the box shows of an object's children and drawing, as they are now.
    static void content(Graphics& graphics, const Node& content, const QRectF& box, double corner);
};
