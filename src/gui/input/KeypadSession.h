#pragma once

#include "platform/Callback.h"
#include "sys/softKeyboard/SoftKeyboard.h"

#include <QPointF>

class TextField;
struct PointerEvent;

// The time of a field with the app's keypad: from the tap on the field until the keypad has closed. The DONE
// key and a tap beside the field close it.
class KeypadSession : public Object {
public:
    struct Events {
        Callback<> edited {};
        Callback<> left {}; // the keypad still stands
        Callback<> closed {};
    };
    KeypadSession(const std::shared_ptr<TextField>& field, const Events& events)
        : m_field(field)
        , m_events(events)
    {
    }

    void begin();
    void end();
    bool isOn() const { return m_isOn; }
    bool isOpening() const { return m_isOpening; } // the keypad slides in

private:
    void onKey(const SoftKeyboard::Key& key);
    void onOpening() { m_isOpening = true; }
    void onOpened() { m_isOpening = false; }
    void onClosed();
    void onPress(PointerEvent& event);
    void onRelease(PointerEvent& event);
    void leave();

    std::shared_ptr<TextField> m_field;
    Events m_events;
    bool m_isOn = false;
    bool m_isOpening = false;
    bool m_keyIsDown = false;
    QPointF m_pressPoint {};
};
