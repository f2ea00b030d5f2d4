/*
 * Keeps one height for two sources, the phone's keyboard and the app's keypad, and calls the
 * layout callback when it changes. The keypad's signals bring their height along. The phone's
 * keyboard only says that it opened or closed; a frame later its height is taken from memory,
 * polled from the stage or asked of Android's detection. init() has to come first, as it stores
 * the callback and joins the signals.
 */
#include "shell/KeyboardState.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/input/Input.h"
#include "platform/Delayed.h"
#include "platform/Stage.h"
#include "sys/echo/echo.h"
#include "sys/softKeyboard/SoftKeyboard.h"
#include "utils/Loop.h"

#include <algorithm>

namespace {
constexpr int emulatedHeight = 300;

struct State {
    int height = 0;
    int knownSystemHeight = 0; // on iOS, until the phone is turned
    bool systemOpened = false;
    Callback<> layOut {};
};

State& state()
{
    // Made at the first use and never deleted, so handlers can reach it for as long as the program
    // runs.
    static auto* now = new State;
    return *now;
}

void log(const char* method) { echo(QStringLiteral("MobileGui"), QString::fromLatin1(method)); }

void take(int height)
{
    state().height = height;
    state().layOut();
}

void pollSystemHeight()
{
    const int height = MobileGui::stage->keyboardHeight();
    // The stage may report nothing yet; the loop goes on until there is a height, then removes
    // itself.
    if (height <= 0)
        return;
    Loop::remove(&pollSystemHeight);
    log("onSoftKeyboardHeightLoop");
    state().knownSystemHeight = height;
    take(height);
}

void onAndroidHeight()
{
    // Serves one answer only. The keyboard may have closed while the height was being detected,
    // and then the answer is dropped.
    SoftKeyboard::S_REAL_HEIGHT_DETECTED.remove(&onAndroidHeight);
    if (!MobileGui::softKeyboardOpened)
        return;
    log("onAndroidKeyboardHeightDetected");
    take(SoftKeyboard::detectedKeyboardHeight());
}

void measure()
{
    if (!Config::PLATFORM_ANDROID()) {
        if (state().knownSystemHeight > 0)
            take(state().knownSystemHeight);
        else
            Loop::add(&pollSystemHeight);
    } else if (SoftKeyboard::extensionKeyboardHeightDetected()) {
        take(SoftKeyboard::detectedKeyboardHeight());
    } else {
        // Joined before detection starts, so that an answer given at once is not missed.
        SoftKeyboard::S_REAL_HEIGHT_DETECTED.add(&onAndroidHeight);
        SoftKeyboard::startDetectHeight();
    }
}

void applySystemKeyboard()
{
    log("onSoftKeyboard");
    MobileGui::softKeyboardOpened = state().systemOpened;
    // Ends the polling of an earlier opening, which would otherwise bring a height after the
    // keyboard has closed.
    Loop::remove(&pollSystemHeight);
    if (state().systemOpened && Input::emulateSoftKeyboard)
        take(emulatedHeight);
    else if (state().systemOpened)
        measure();
    else
        state().layOut();
}

void onKeypadMoving(int height)
{
    MobileGui::softKeyboardMoving = true;
    take(height);
}

void onKeypadOpened(int height)
{
    MobileGui::softKeyboardMoving = false;
    MobileGui::softKeyboardOpened = true;
    take(height);
}

void onKeypadClosed()
{
    KeyboardState::reset();
    state().layOut();
}
}

void KeyboardState::init(const Callback<>& layOut)
{
    state().layOut = layOut;
    SoftKeyboard::S_OPENING.add(&onKeypadMoving);
    SoftKeyboard::S_OPENED.add(&onKeypadOpened);
    SoftKeyboard::S_CLOSING.add(&onKeypadMoving);
    SoftKeyboard::S_CLOSED.add(&onKeypadClosed);
    Input::S_SOFTKEYBOARD.add(&KeyboardState::onSystemKeyboard);
}

int KeyboardState::height() { return state().height; }

void KeyboardState::reset()
{
    MobileGui::softKeyboardMoving = false;
    MobileGui::softKeyboardOpened = false;
    state().height = 0;
}

void KeyboardState::onSystemKeyboard(bool opened)
{
    state().height = 0;
    state().systemOpened = opened;
    // Of several calls within a frame only the last counts: when the focus goes from one input to
    // another, a close followed by an open is handled as an open.
    Delayed::cancel(&applySystemKeyboard);
    Delayed::frames(1, &applySystemKeyboard);
}

void KeyboardState::onTurned()
{
    state().knownSystemHeight = 0;
    // The app's own keypad leaves systemOpened false and needs no new measuring here.
    if (MobileGui::softKeyboardOpened && state().systemOpened)
        onSystemKeyboard(true);
}

bool KeyboardState::close()
{
    if (!MobileGui::softKeyboardOpened)
        return false;
    if (SoftKeyboard::getInstance())
        SoftKeyboard::closeKeyboard();
    else
        MobileGui::stage->setFocus(nullptr); // the phone's own keyboard goes with the focus
    state().layOut();
    return true;
}
