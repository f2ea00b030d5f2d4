/*
 * Follows the app's keypad for one field, from begin(), which hooks up the stage and keypad
 * signals, to end(), which unhooks them. Keys are reported as edits; DONE or a tap beside the
 * field goes to leave(), which reports "left" and asks the keypad to close. S_CLOSED then ends the
 * session and reports "closed".
 */
#include "gui/input/KeypadSession.h"

#include "Config.h"
#include "platform/Stage.h"
#include "platform/TextField.h"
#include "sys/pointerManager/PointerManager.h"

void KeypadSession::begin()
{
    Stage* stage = Stage::current();
    m_isOn = true;
    m_keyIsDown = false;
    // Buttons keep their presses from the stage: capturing hears them first.
    PointerManager::addDown(stage, bind<&KeypadSession::onPress>(this), true);
    // A press heard by both listeners does no harm, as onPress() only notes the point.
    PointerManager::addDown(stage, bind<&KeypadSession::onPress>(this));
    PointerManager::addUp(stage, bind<&KeypadSession::onRelease>(this));
    SoftKeyboard::S_KEY.add(bind<&KeypadSession::onKey>(this));
    SoftKeyboard::S_OPENING.add(bind<&KeypadSession::onOpening>(this));
    SoftKeyboard::S_OPENED.add(bind<&KeypadSession::onOpened>(this));
    SoftKeyboard::S_CLOSED.add(bind<&KeypadSession::onClosed>(this));
}

void KeypadSession::end()
{
    // The flags fall before the stage is looked at, so isOn() is false afterwards even without a
    // stage.
    m_isOn = false;
    m_isOpening = false;
    Stage* stage = Stage::current();
    if (!stage)
        return;
    PointerManager::removeDown(stage, bind<&KeypadSession::onPress>(this), true);
    PointerManager::removeDown(stage, bind<&KeypadSession::onPress>(this));
    PointerManager::removeUp(stage, bind<&KeypadSession::onRelease>(this));
    SoftKeyboard::S_KEY.remove(bind<&KeypadSession::onKey>(this));
    SoftKeyboard::S_OPENING.remove(bind<&KeypadSession::onOpening>(this));
    SoftKeyboard::S_OPENED.remove(bind<&KeypadSession::onOpened>(this));
    SoftKeyboard::S_CLOSED.remove(bind<&KeypadSession::onClosed>(this));
}

void KeypadSession::onKey(const SoftKeyboard::Key& key)
{
    if (key.code == SoftKeyboard::DONE) {
        leave();
        return;
    }
    // Its release is no tap beside the keypad. A key of a real keyboard has none.
    m_keyIsDown = Stage::current()->pointerIsDown();
    m_events.edited();
}

void KeypadSession::onPress(PointerEvent& event) { m_pressPoint = event.stage; }

void KeypadSession::onRelease(PointerEvent& event)
{
    // The flag is cleared by every release, also by one already taken, so one key excuses one
    // release only.
    if (std::exchange(m_keyIsDown, false) || event.isTaken)
        return;
    const QPointF way = event.stage - m_pressPoint;
    // The longer axis counts, not the diagonal. With a limit of 40, a move of 30 across and 35
    // down is still a tap, and 41 along one axis is a drag.
    const bool isDrag = std::max(std::abs(way.x()), std::abs(way.y())) > Config::FINGER_SIZE_DOT_5();
    if (!isDrag && !m_field->hasFocus())
        leave();
}

void KeypadSession::leave()
{
    m_events.left();
    SoftKeyboard::closeKeyboard();
}

void KeypadSession::onClosed()
{
    // The hooks go first: if the callback begins a new session, end() would otherwise remove the
    // new hooks.
    end();
    m_events.closed();
}
