#pragma once

#include <QString>

class Stage;

// Keys of a script or a test, as if struck on a real keyboard.
class Keys {
public:
    // One key for each character.
    static void type(Stage& stage, const QString& text);
    // "back", "enter", "backspace", "escape", "tab", "delete", "left", "right", "up", "down", "home", "end".
    // False for any other name.
    static bool press(Stage& stage, const QString& name);
};
