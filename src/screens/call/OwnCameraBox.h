#pragma once

#include "platform/Sprite.h"

class LiveVideo;

// What the own camera sees, in a small box that the finger moves about the screen.
class OwnCameraBox : public Sprite {
public:
    // It comes to the room's lower end, smaller where that is low; the finger may take it anywhere.
    static QSizeF usualSize();
    void setRoom(QSize screen, const QRectF& room);
    // What the camera sees now; hidden without one.
    void show(bool visible);
    void hidePicture(); // for a picture of the screen

    void activate();
    void deactivate();

protected:
    void construct() override;

private:
    void onPress(PointerEvent& event);
    void onMove(PointerEvent& event);
    void onRelease(PointerEvent& event);
    void follow(QPointF finger, const struct Motion& motion);
    void endDrag();

    std::shared_ptr<LiveVideo> m_video {};
    QSize m_screen {};
    QPointF m_start {}; // its place less the finger's
    bool m_isDragged = false;
};
