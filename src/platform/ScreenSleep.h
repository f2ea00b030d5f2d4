#pragma once

// Whether the phone's screen may go dark by itself; a desktop only remembers it.
class ScreenSleep {
public:
    static void prevent(bool on) { s_prevented = on; }
    static bool isPrevented() { return s_prevented; }

private:
    static inline bool s_prevented = false;
};
