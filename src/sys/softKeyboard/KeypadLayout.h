#pragma once

#include "sys/softKeyboard/SoftKeyboardFlatButton.h"

#include <array>
#include <vector>

// Which keys a keypad has.
class KeypadLayout {
public:
    struct Key {
        const char* text = "";
        const char* label = "";
        int code = 0; // one of the codes of SoftKeyboard
    };
    using Row = std::array<Key, 3>;

    // For a kind of input; from the top row on.
    static std::vector<Row> rowsOf(const QString& mode);
    static SoftKeyboardFlatButton::Face faceOf(const Key& key);
};
