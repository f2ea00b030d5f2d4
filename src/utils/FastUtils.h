#pragma once

#include "platform/Colour.h"

#include <QString>

class Graphics;

// A filled box. A corner value is the width of the corner's ellipse: it shows half as a radius.
struct BoxDrawing {
    Rgb colour = 0;
    double width = 0;
    double height = 0;
    double x = 0;
    double y = 0;
    double corner = 0;
    double alpha = 1;

    // Smaller on each side, with a corner to match.
    BoxDrawing inset(double thickness) const;
    BoxDrawing grown(double thickness) const;
};

// Whole numbers, check digits, and boxes drawn into a graphics.
class FastUtils {
public:
    static qint32 abs(double number); // of its whole part

    // These clear the graphics first.
    static void drawBoxToGraphics(Graphics& graphics, const BoxDrawing& box);
    static void drawBorderBoxToGraphics(
        Graphics& graphics, const BoxDrawing& box, double thickness = 1, bool innerStroke = true);
    // Over what is there.
    static void addBox(Graphics& graphics, const BoxDrawing& box);

    // The check digit of card numbers.
    static bool checkLuhn(const QString& text);
};
