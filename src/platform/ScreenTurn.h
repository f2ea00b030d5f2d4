#pragma once

// Whether an Android phone's display turns with it. An iPhone's app stays upright anyway.
class ScreenTurn {
public:
    static void keepUpright(bool on) { s_isUpright = on; }
    static bool isKeptUpright() { return s_isUpright; }

private:
    static inline bool s_isUpright = false;
};
