#pragma once

#include "platform/Callback.h"

// Follows the phone's keyboard and the app's own keypad, and has the layers laid out above them.
class KeyboardState {
public:
    static void init(const Callback<>& layOut);
    // Pixels that a keyboard takes from the stage now.
    static int height();
    // Closed at once, as whenever a dialog or a service screen comes.
    static void reset();
    // The text inputs say so; the app does when it goes to the background.
    static void onSystemKeyboard(bool opened);
    // A phone's keyboard has another height when the phone lies.
    static void onTurned();
    // Closes what is open. False when no keyboard is.
    static bool close();
};
