#pragma once

#include "platform/PointerEvent.h"

class Stage;
class TextField;

// A finger on a field without the focus. Where it leaves again, the field gets the focus; a drag is somebody else's,
// and opens no keyboard. It moves a long text, though.
class FieldTouch : public Object {
public:
    FieldTouch(Stage& stage, TextField& field, QPointF at);

protected:
    void construct() override;

private:
    void onMove(PointerEvent& event);
    void onRelease(PointerEvent& event);
    void follow(bool on);

    std::weak_ptr<Stage> m_stage;
    std::weak_ptr<TextField> m_field;
    QPointF m_start;
    bool m_isDrag = false;
};
