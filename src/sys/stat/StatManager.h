#pragma once

#include "sys/signals/Signal.h"

// Tells the makers how a new user gets along in his first ten minutes.
class StatManager {
public:
    // What tells of screens ("[class RootScreen]") and of taps on titled buttons; heard during the ten minutes alone.
    struct Sources {
        Signal<QString>& screens;
        std::vector<Signal<QString>*> buttons {};
    };
    // Once a run.
    static void init(const Sources& sources);
    static void sendMyInfo(bool isStart = false);
};
