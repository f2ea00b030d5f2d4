#pragma once

// What is held down while another key is struck, for who hears of that one.
class HeldKeys {
public:
    static void set(bool control) { s_control = control; }
    static bool isControl() { return s_control; }

private:
    static inline bool s_control = false;
};
