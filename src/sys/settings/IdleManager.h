#pragma once

// Keeps the screen on during calls.
class IdleManager {
public:
    static void keepAwake(bool on);
};
