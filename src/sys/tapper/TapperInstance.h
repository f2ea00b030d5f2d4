#pragma once

#include "platform/PointerEvent.h"
#include "platform/Timer.h"
#include "sys/signals/Signal.h"

#include <QSize>

class Stage;

// The gestures of one scrollable view: drags an object along one axis, lets it coast after a fast release, and
// tells taps, holds and swipes across the axis. What a position means is the owner's business, in the movement
// callback. A press anywhere inside the bounds counts, also on top of buttons. They stand wherever the object's parent
// stands at the press.
class TapperInstance : public Object {
public:
    using MoveCallback = Callback<bool>; // whether the movement has ended

    // Starts inactive. The axis is "x" or "y"; with `fading` off the object stops where it is let go.
    TapperInstance(Stage* stage, const std::shared_ptr<Node>& movingObject, const MoveCallback& onMove = {},
        QSize size = {0, 0}, const QString& axis = QStringLiteral("y"), bool fading = true);

    void activate();
    void deactivate();
    void dispose();
    bool isDisposed() const { return m_isDisposed; }

    void setMovingObject(const std::shared_ptr<Node>& object);
    void setMoveCallback(const MoveCallback& callback);
    void setTapCallback(const PointerHandler& callback);
    void setHoldCallback(const Callback<>& callback); // after a second at one place
    void setSwipeCallBack(const Callback<double>& callback); // the speed across the axis
    void setDownCallback(const PointerHandler& callback) { m_onDown = callback; }
    void setUpCallback(const Callback<>& callback) { m_onUp = callback; }

    void setBounds(QSize size);

    // Ends the coasting, and the running press moves and reports nothing any more.
    void stop();
    // Drags across the axis go to S_MOVING_OPPOSITE.
    void listenOppositeMoving(bool on) { m_listensOpposite = on; }
    // While locked, drags are reported but move nothing.
    void setLockMove(bool locked);

    // 4 x pixels a millisecond, positive towards smaller coordinates.
    double primarySpeed() const { return m_isDisposed ? 0 : m_speed; }
    double secondarySpeed() const { return m_isDisposed ? 0 : m_crossSpeed; }
    bool wasDown() const { return m_wasDown; }
    bool mayBeTap() const { return m_wasDown && m_mayBeTap; }
    // After the object was placed anew under the finger: a drag begins there, or goes on from there.
    void renewObjectStart();
    bool isFrame = false; // coasting
    bool neadMove = true; // the mouse wheel scrolls

    // Pixels across the axis, positive towards smaller coordinates, and whether the movement has ended.
    Signal<double, bool> S_MOVING_OPPOSITE {"List.S_MOVING_OPPOSITE"};

protected:
    void construct() override;

private:
    bool isInside(QPointF point) const;
    void onPress(PointerEvent& event);
    void onMove(PointerEvent& event);
    void onRelease(PointerEvent& event);
    void onWheel(PointerEvent& event);
    void onFrame();
    void onHoldTimer();

    void release(PointerEvent* event);
    void letGo();
    bool endPress();
    void leavePress();
    void renewReference();
    void onSamplingTimer();
    double speed(double from, double to) const;
    void report(bool stopped);
    void startCoasting();
    void endCoasting();

    double main(QPointF point) const { return m_isVertical ? point.y() : point.x(); }
    double cross(QPointF point) const { return m_isVertical ? point.x() : point.y(); }

    std::weak_ptr<Stage> m_stage;
    std::weak_ptr<Node> m_object;
    MoveCallback m_onMove;
    QSize m_size;
    bool m_isVertical;
    bool m_fading;
    PointerHandler m_onTap {};
    Callback<> m_onHold {};
    Callback<double> m_onSwipe {};
    PointerHandler m_onDown {};
    Callback<> m_onUp {};

    int m_tapOffset;
    bool m_isDisposed = false;
    bool m_listensOpposite = false;
    bool m_isLocked = false;

    bool m_wasDown = false;
    bool m_mayBeTap = false;
    bool m_isOpposite = false;
    bool m_wasHeld = false;
    bool m_wasStopped = false; // since the press
    QPointF m_start {};
    QPointF m_pointer {};
    int m_objectStart = 0;
    double m_speed = 0;
    double m_crossSpeed = 0;

    // Speeds are measured from here; never older than the sampling time.
    QPointF m_reference {};
    qint64 m_referenceTime = 0;
    Timer m_samplingTimer;
    Timer m_holdTimer;
};
