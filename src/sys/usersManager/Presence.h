#pragma once

// Follows who of the watched users is online.
class Presence {
public:
    static void init();
};
