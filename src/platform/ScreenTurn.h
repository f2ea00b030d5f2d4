#pragma once

// Whether an Android phone's display turns with it. An iPhone's app stays upright anyway.
class ScreenTurn {
public:
    // The display stays upright as long as somebody has one of these.
    class Upright {
    public:
        Upright() { ++s_holders; }
        ~Upright() { --s_holders; }
        Upright(const Upright&) = delete;
        Upright& operator=(const Upright&) = delete;
    };
    static bool isKeptUpright() { return s_holders > 0; }

private:
    static inline int s_holders = 0;
};
