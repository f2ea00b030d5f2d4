#pragma once

#include "platform/Sprite.h"

#include <cstdlib>

// What a finger presses. Hears a press on itself and then the release anywhere on the stage, which counts when it
// lies in the touch zone: the face, whose size width() and height() give, and four margins around it.
class Pressable : public Sprite {
public:
    // New objects are inactive: presses go through them to what lies beneath.
    virtual void activate();
    virtual void deactivate(); // a press in progress ends without effect
    virtual void dispose(); // also leaves the parent
    bool isDisposed() const { return m_isDisposed; }

    // A press stops here: no ancestor hears it, and nothing is dragged or scrolled by it.
    bool usePreventOnDown = true;

    int TOP_OVERFLOW = 0;
    int LEFT_OVERFLOW = 0;
    int RIGHT_OVERFLOW = 0;
    int BOTTOM_OVERFLOW = 0;
    void setOverflow(int top = 0, int left = 0, int right = 0, int bottom = 0);
    double fullWidth() const { return width() + LEFT_OVERFLOW + RIGHT_OVERFLOW; }
    double fullHeight() const { return height() + TOP_OVERFLOW + BOTTOM_OVERFLOW; }
    // Where presses land, without the margins. A release is judged by the face alone.
    void setHitZone(int width, int height);

    // A point of the stage. `rotationAdded` are the degrees by which an ancestor turns the object.
    bool containsCords(double x, double y) const { return buttonHitTest(*this, x, y, rotationAdded); }
    static bool buttonHitTest(const Pressable& object, double x = 0, double y = 0, double rotationAdded = 0);
    double rotationAdded = 0;

    void toTop();

    // Of the whole pixels: 0 for less than one.
    static int abs(double value) { return std::abs(int(value)); }

protected:
    void construct() override;

    virtual void pressed() = 0;
    // Each frame of a press, with the way from where it began; only for what follows the finger.
    virtual void held(QPointF) {}
    virtual bool followsFinger() const { return false; }
    virtual void released(bool inside) = 0;
    virtual void cancelled() = 0;

    bool isPressed() const { return m_isPressed; }
    QPoint pressPoint() const { return m_pressPoint; }
    void cancelPress();

private:
    void onDown(PointerEvent& event);
    void onFrame();
    void onUp(PointerEvent& event);
    void endPress();

    int m_zoneWidth = 0;
    int m_zoneHeight = 0;
    bool m_isPressed = false;
    bool m_isDisposed = false;
    QPoint m_pressPoint {};
};
