#pragma once

#include "platform/PointerEvent.h"

// Waits for the taps on one object.
class TapWatcher : public Object {
public:
    TapWatcher(const std::shared_ptr<Node>& target, const PointerHandler& callback);

    // Nobody could ever be called any more.
    bool isDead() const { return m_target.expired() || !m_callback; }
    bool watches(const Node* target, const PointerHandler& callback) const;
    void dispose();

protected:
    void construct() override;

private:
    void onDown(PointerEvent& event);
    void onMove(PointerEvent& event);
    void onUp(PointerEvent& event);
    void leaveStage();

    std::weak_ptr<Node> m_target;
    PointerHandler m_callback;
    std::weak_ptr<Node> m_stage {};
    QPointF m_start {};
    bool m_wasMoved = false;
};
