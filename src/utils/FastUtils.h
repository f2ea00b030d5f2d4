#pragma once

#include "platform/Colour.h"

#include <QString>

#include <memory>
#include <utility>
#include <vector>

class Graphics;
class Node;
class Pixels;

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

struct CircleDrawing {
    Rgb colour = 0;
    double radius = 0;
    double innerRadius = 0; // of the hole
    double x = 0;
    double y = 0;
    double alpha = 1;
};

// Whole numbers, small texts, and boxes and circles drawn into a graphics or a bitmap of the caller's.
class FastUtils {
public:
    static qint32 abs(double number); // of its whole part

    // These clear the graphics first.
    static void drawBoxToGraphics(Graphics& graphics, const BoxDrawing& box);
    static void drawBorderBoxToGraphics(
        Graphics& graphics, const BoxDrawing& box, double thickness = 1, bool innerStroke = true);
    static void drawCircleToGraphics(Graphics& graphics, const CircleDrawing& circle);
    // Over what is there.
    static void addBox(Graphics& graphics, const BoxDrawing& box);

    static std::shared_ptr<Pixels> drawCircleBitmap(Rgb colour, int radius, int innerRadius = 0, double alpha = 1);

    // The check digit of card numbers.
    static bool checkLuhn(const QString& text);

    // --- Offered; the app does without them so far ---
    static double toRadians(double degrees);
    static qint32 max(qint32 a, qint32 b);
    static double min(double a, double b);
    static int sign(qint32 number) { return (number > 0) - (number < 0); }
    static bool equalSign(qint32 a, qint32 b) { return (a ^ b) >= 0; }
    static bool unequalSign(qint32 a, qint32 b) { return (a ^ b) < 0; }
    static bool isPow2(qint32 number);
    static qint32 divTwo(double number); // rounds down
    static qint32 mulTwo(double number);
    static bool isEven(qint32 number) { return (number & 1) == 0; }
    static bool isOdd(qint32 number) { return (number & 1) == 1; }
    // "name:value, ..." with long values cut.
    static QString getProperties(const std::vector<std::pair<QString, QString>>& properties);
    static std::shared_ptr<Pixels> drawBoxToBitmap(const BoxDrawing& box);
    static std::shared_ptr<Pixels> drawBorderBoxToBitmap(
        const BoxDrawing& box, Rgb strokeColour, double thickness = 1, bool innerStroke = true);
    // Whether the point (of the stage) lies in the object's box, in whole pixels.
    static bool hitTest(const Node& object, double x = 0, double y = 0);
};
