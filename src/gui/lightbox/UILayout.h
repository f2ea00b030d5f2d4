#pragma once

#include "gui/lightbox/UI.h"

// What the parts of the drawing helper share.
class UILayout {
public:
    // Icons are shared; this is a copy for who frees what he gets. In its own size unless there is a box to fit.
    static std::shared_ptr<ImageBitmapData> ownIcon(
        IconId icon, double fitWidth, double fitHeight, const QString& name);

    // With the object's own place, scale, rotation and colours.
    static PixelsDrawing asShown(const Node& object);
    // The same, but with its origin at the point, on whole pixels.
    static void draw(Pixels& bitmap, const Node& object, QPointF at);
    // Centred vertically around the line.
    static void drawAround(Pixels& bitmap, const Node& object, double x, double middle);

    // What tells that a field opens a list: a small arrow down, in the middle of its height.
    static void drawDropDownArrow(Graphics& field, double right, double fieldHeight, Rgb colour);
};
