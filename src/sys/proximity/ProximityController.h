#pragma once

// Switches an iPhone's screen off while it is held to the ear.
class ProximityController {
public:
    static void start();
    static void stop();
};
