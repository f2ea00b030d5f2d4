#pragma once

#include <QString>

class Stage;

// Keys of a script or a test, as if struck on a real keyboard.
class Keys {
public:
    // One key for each character, and what a phone makes of it.
    static void type(Stage& stage, const QString& text);
    // "back", "enter", "backspace", "escape", "tab", "insert", "delete", "left", "right", "up", "down", "home", "end",
    // also with one held down: "ctrl+enter", "shift+left". False for any other name.
    static bool press(Stage& stage, const QString& name);
    // A phone's keyboard writes a capital where a sentence begins, if the field with the focus wants that.
    static QString asOnPhone(const Stage& stage, const QString& letter);
};
