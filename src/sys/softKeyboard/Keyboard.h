#pragma once

#include "sys/signals/Signal.h"

// The only one that knows which keyboard is up, the phone's own or the app's keypad, and how far. Nobody has to tell
// it: the phone's follows the focus of any text field that takes it, an Input or not.
//
//     Keyboard::S_SOFTKEYBOARD.add(bind<&ChatInputAndroid::onKeyboard>(this));
//     ...
//     void ChatInputAndroid::onKeyboard(Keyboard::Step step)
//     {
//         if (step == Keyboard::Step::Open && Keyboard::kind() == Keyboard::Kind::Phone)
//             closeMediaKeyboard();
//     }
class Keyboard {
public:
    enum class Kind { None, Keypad, Phone };
    enum class Step { Closed, Opening, Open, Closing };

    static Kind kind();
    static Step step();
    static bool isOpen(); // or about to be
    // Pixels that it takes from the stage now. The shell lays the screens out above them.
    static int height();
    // That of the phone's keyboard when it was last up while the phone was held as now; -1 until it was.
    static int phoneHeight();

    // Each new step, also when one kind follows the other. The screens are laid out by then.
    static Signal<Step> S_SOFTKEYBOARD;
    static Signal<> S_HEIGHT;
    static Signal<> S_NEXT_FIELD; // the phone's stays open for another field

    // The field loses the focus after the step "closing" was told. False when nothing is open.
    static bool close();
    // For what comes to lie above the field: the keyboard takes no more room while it goes.
    static void closeAtOnce();

    static void init();
};
