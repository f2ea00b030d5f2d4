#pragma once

#include "platform/PointerEvent.h"
#include "sys/signals/Signal.h"

#include <QRectF>
#include <optional>

class Stage;

// Tells quick straight gestures on the stage: press and release within a second, at least a finger apart. What
// happens in between does not matter, so the same gesture may also drag a list.
class Swiper : public Object {
public:
    static constexpr const char* DIRECTION_UP = "swipe_up";
    static constexpr const char* DIRECTION_DOWN = "swipe_down";
    static constexpr const char* DIRECTION_LEFT = "swipe_left";
    static constexpr const char* DIRECTION_RIGHT = "swipe_right";

    // The stage of all detectors.
    static void init(Stage* stage);

    explicit Swiper(const QString& name);

    void activate();
    void deactivate();
    void dispose();
    // Only presses within the box count; it stands where the target's parent stands at the press.
    void setBounds(double width, double height, const Node* hitTarget, double xOffset = 0, double yOffset = 0);

    const QString& name() const { return m_name; }
    int swapTreshold;
    Signal<QString> S_ON_SWIPE {"on_swipe"};

protected:
    void construct() override;

private:
    void onDown(PointerEvent& event);
    void onUp(PointerEvent& event);
    bool isInside(QPointF point) const;

    QString m_name;
    std::optional<QRectF> m_bounds {}; // in the target's parent
    std::weak_ptr<const Node> m_target {};
    QPointF m_start {};
    qint64 m_startTime = 0;
    bool m_isDisposed = false;
};
